from _relief import Relief
from _scroll import scroll
from _shapes import circle, star

art = Relief()
scroll(art)
art.draw("#7a4a22", 6, "M36 44H92M36 58H92M36 72H60")
art.add("red round 3", "M70 84L62 118L74 112L82 122L88 90zM94 84L106 116L94 113L86 122L84 90z")
art.add("red round 7", star(82, 82, 26, 22, 12))
art.add("red low bevel 4", circle(82, 82, 16))
art.add("gold soft bevel 6", star(82, 82.5, 13, 5.5))
art.save()
