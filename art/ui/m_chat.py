from _relief import Relief
from _shapes import circle

art = Relief()
art.add("blue round 8", "M46 46H108Q122 46 122 60V88Q122 102 108 102H106L110 120L88 102H46Q32 102 32 88V60Q32 46 46 46z")
art.add("white round 8", "M22 8H92Q108 8 108 24V60Q108 76 92 76H50L24 98L28 76H22Q6 76 6 60V24Q6 8 22 8z")
for x in (32, 57, 82):
    art.add("navy soft puff 7", circle(x, 42, 8.5))
art.save()
