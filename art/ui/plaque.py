from _relief import Relief
from _shapes import box, fade

inner = box(7, 7, 114, 36, 11.5)

art = Relief(128, 50, outline=1.5)
art.add("gold even round 3", box(3.5, 3.5, 121, 43, 15))
art.add("navy even low round 5", inner)
art.defs = fade("glass", "0 #02040c .85", ".32 #060d20 .6", ".7 #0a1530 .55", "1 #2a4a86 .5")
art.paint("url(#glass)", inner)
art.save(stretched=True)
