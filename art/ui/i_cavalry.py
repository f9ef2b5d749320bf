from _relief import Relief
from _shapes import circle, ellipse, line

art = Relief()
art.add("orange round 6", "M58 10Q40 16 32 32Q18 37 19 54Q8 64 13 81Q5 95 12 107L20 121H46L72 28z")
art.add("white puff 7", "M30 121C26 88 34 56 54 38L53 9L70 27C86 31 95 43 101 57L117 79C122 90 116 99 107 101"
                        "C98 103 92 96 82 92C76 96 74 102 76 108L84 121z")
art.paint("#c98a78", "M96 68L117 80C122 90 116 99 107 101C98 103 93 97 88 94Q86 80 96 68z", opacity=0.6)
art.paint("#3a1512", ellipse(0, 0, 3.5, 5), "translate(110 86) rotate(30)")
art.add("red round 3", line("M57 42Q70 62 83 92M78 72L101 60", 8))
art.add("gold puff 8", circle(80, 73, 8))
art.paint("#120a10", "M71 49Q77 40 87 47Q83 54 76 53Q72 52 71 49z")
art.paint("#fff", circle(78, 46.8, 1.8))
art.draw("#7a86a0", 2.5, "M68 44Q77 34 88 42")
art.save()
