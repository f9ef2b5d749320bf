from _relief import Relief
from _shapes import circle, line, mirrored

art = Relief()
move = "rotate(34 64 64) translate(0 4)"
art.add("navy round 5", line("M64 50V118", 11), move)
art.add("silver round 4", line("M58 62H70M58 92H70", 7), move)
art.add("silver round 5", mirrored("M62 58Q34 52 36 18Q38 8 46 4Q42 26 52 38Q58 44 64 46z"), move)
art.add("cyan puff 9", circle(64, 22, 15), move)
art.paint("#fff", circle(74, 25, 4.5), opacity=0.9)
art.add("yellow bevel 6", "M52 8L18 46L36 48L10 92L60 40L42 37L62 12z")
art.add("yellow bevel 5", "M112 60L90 86L101 88L84 118L118 82L106 80L120 62z")
art.save()
