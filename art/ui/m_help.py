from _relief import Relief
from _shapes import line

art = Relief()
# One hand comes from each side; the fingers of the left one close over the right one.
art.add("red round 6", "M121 31L98 24L90 66L121 79z")
art.add("skin round 9", "M96 30L62 34Q48 44 38 60Q38 70 48 68L60 62L66 76L88 88L100 66z")
art.add("blue round 6", "M7 31L30 24L38 66L7 79z")
art.add("skin round 9", "M32 30L56 32L84 48L96 68Q98 80 88 80L60 92L38 74L30 60z")
for x, y in ((90, 72), (80, 84), (67, 92), (54, 96)):
    art.add("skin round 6", line(f"M{x - 12} {y - 14}L{x} {y}", 14))
art.save()
