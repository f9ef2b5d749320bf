from _relief import Relief
from _shapes import circle, mirrored

art = Relief()
# A laurel on both sides, since the emblem belongs to nobody.
for x, y, turn in ((40, 113, 62), (24, 106, 40), (16, 90, 20), (13, 72, 4), (14, 54, -12)):
    art.add("green bevel 5", mirrored(f'<path d="M0 -13Q9 -2 0 13Q-9 -2 0 -13z" transform="translate({x} {y}) rotate({-turn})"/>'))
art.add("gold round 6", "M64 22L106 32V66Q104 100 64 120Q24 100 22 66V32z")
art.add("violet round 6", "M64 33L96 41V66Q94 92 64 108Q34 92 32 66V41z")
art.add("white soft bevel 5", "M64 56L96 74Q94 84 88 91L64 76L40 91Q34 84 32 74z")
art.add("gold round 4", "M36 36L30 10L48 21L64 7L80 21L98 10L92 36Q64 28 36 36z")
art.add("red puff 8", circle(64, 24, 5))
art.save()
