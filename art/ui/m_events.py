from _relief import Relief
from _shapes import box, circle, line, mirrored, star

art = Relief()
art.add("violet round 7", "M20 20H108V112L64 94L20 112z")
art.add("gold soft round 3", line("M27 20V101.500L64 86L101 101.500V20", 5, "butt"))
art.add("wood round 5", box(10, 12, 108, 13, 6))
art.add("gold puff 8", mirrored(circle(16, 18.5, 9)))
art.add("gold bevel 12", star(64, 58, 31, 14))
art.save()
