from _relief import Relief
from _shapes import box, circle, line

art = Relief()
art.add("wood round 5", line("M40 46L96 96", 14))
art.add("wood round 5", line("M78 44L56 94M78 44L100 94", 12))
art.add("gold round 4", line("M66 42H90", 12))
art.add("stone puff 8", circle(29, 26, 20))
art.add("wood round 5", "M7 36Q29 58 51 34L57 44Q32 72 9 50z")
art.add("wood round 6", box(9, 80, 110, 18, 5))
for x in (33, 95):
    art.add("gold round 4", circle(x, 98, 22.5))
    art.add("wood round 4", circle(x, 98, 16))
    art.add("gold puff 8", circle(x, 98, 7))
art.save()
