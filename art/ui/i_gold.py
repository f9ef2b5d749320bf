from _relief import Relief
from _shapes import circle, ellipse, star

art = Relief()
for x, y in ((34, 112), (34, 100), (34, 88)):
    art.add("gold round 3", ellipse(x + 6, y - 4, 32, 12))
    art.draw("#8a4a0e", 1.5, f"M{x - 20} {y}q26 10 52 0", opacity=0.5)
art.add("gold round 5", circle(74, 58, 47))
art.add("gold low bevel 3", circle(74, 58, 36))
art.add("gold soft bevel 9", star(74, 59, 29, 13))
art.save()
