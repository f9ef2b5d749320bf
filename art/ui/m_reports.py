from _relief import Relief
from _shapes import box, circle, star

art = Relief()
art.add("leather round 4", "M8 50L58 11Q64 7 70 11L120 50V80H8z")
art.add("white round 3", box(20, 20, 88, 80, 4))
art.draw("#8a6a4a", 5, "M32 34H96M32 46H96M32 58H96")
art.add("paper round 4", "M7 50L50 82V121H13Q7 121 7 115z")
art.add("paper round 4", "M121 50L78 82V121H115Q121 121 121 115z")
art.add("paper round 4", "M9 119L54 82Q64 75 74 82L119 119Q117 121 115 121H13Q11 121 9 119z")
art.add("red round 6", "M64 62Q76 58 82 68Q92 74 86 86Q86 98 74 98Q64 106 54 98Q42 98 42 86Q36 74 46 68Q52 58 64 62z")
art.add("red low bevel 4", circle(64, 81, 15))
art.add("gold soft bevel 6", star(64, 82, 12.5, 5.5))
art.save()
