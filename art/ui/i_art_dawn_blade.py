from math import cos, pi, sin

from _relief import Relief
from _shapes import box, circle, mirrored, polygon

art = Relief()
# The sun rises behind the blade.
rays = []
for i in range(24):
    r, a = (50, 36)[i % 2], pi * i / 12
    rays.append((64 + r * sin(a), 56 - r * cos(a)))
art.add("orange bevel 8", polygon(rays))
art.add("yellow soft round 6", circle(64, 56, 29))
move = "rotate(38 64 64) translate(64 60) scale(1.06) translate(-64 -64)"
art.add("white bevel 9", "M52 88L49 30L64 2L79 30L76 88z", move)
art.paint("#ff9a2a", "M64 14L68 30V84H60V30z", move, opacity=0.85)
art.add("gold round 5", mirrored("M64 82L80 84Q96 82 104 70Q108 88 94 96Q80 102 64 98z"), move)
art.add("red puff 8", circle(64, 90, 8), move)
art.add("leather round 5", box(57.5, 99, 13, 16, 2), move)
art.add("gold puff 8", circle(64, 118, 8), move)
art.save()
