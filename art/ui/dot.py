from _relief import Relief
from _shapes import circle, fade

art = Relief(144, 144)
art.add("gold round 9", circle(72, 72, 65))
art.add("red round 16", circle(72, 72, 53))
art.defs = fade("shine", "0 #fff .6", "1 #fff 0")
art.paint("url(#shine)", "M30 62A43 43 0 0 1 114 62Q72 44 30 62z")
art.save()
