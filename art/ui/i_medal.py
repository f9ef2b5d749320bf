from _relief import Relief
from _shapes import circle, star

art = Relief()
art.add("blue round 4", "M22 6H52L76 60L54 72z")
art.add("red round 4", "M106 6H76L52 60L74 72z")
art.draw("#fff", 5, "M33 6L62 66M95 6L66 66", opacity=0.85)
art.add("gold round 6", circle(64, 84, 37))
art.add("gold low bevel 3", circle(64, 84, 28))
art.add("gold soft bevel 10", star(64, 85, 25, 11))
art.save()
