from _relief import Relief
from _shapes import circle

art = Relief()
art.add("gold round 4", "M48 44H108Q122 44 122 58V90Q122 104 108 104L112 121L90 104H48Q34 104 34 90V58Q34 44 48 44z")
art.add("blue soft round 6", "M50 50H106Q116 50 116 60V88Q116 98 106 98H50z")
art.add("gold round 4", "M22 7H94Q110 7 110 23V61Q110 77 94 77H52L24 100L28 77H22Q6 77 6 61V23Q6 7 22 7z")
art.add("white soft round 7", "M23 13H93Q104 13 104 24V60Q104 71 93 71H50L33 85L35 71H23Q12 71 12 60V24Q12 13 23 13z")
for x in (33, 58, 83):
    art.add("navy soft puff 7", circle(x, 42, 8.5))
art.save()
