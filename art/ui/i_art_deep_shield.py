from _relief import Relief
from _shapes import circle, fade, line, mirrored

FIELD = "M64 19Q86 30 106 31Q108 84 64 109Q20 84 22 31Q42 30 64 19z"

art = Relief()
art.add("bronze round 6", "M64 6Q90 20 116 20Q122 92 64 122Q6 92 12 20Q38 20 64 6z")
art.add("blue round 8", FIELD)
art.defs = fade("deep", "0 #7ff0ff .5", "1 #04103a .75")
art.paint("url(#deep)", FIELD)
for y in (74, 90):
    art.draw("#9ff4ff", 6, f"M14 {y}q8.3 -9 16.6 0" + "t16.6 0" * 5, opacity=0.6)
# A trident with a pearl.
art.add("gold round 4", line("M64 46V100", 8))
art.add("gold round 4", mirrored(line("M64 62Q86 62 86 42", 7)))
art.add("gold bevel 6", "M64 24L73 42L64 50L55 42z")
art.add("gold bevel 5", mirrored("M86 30L93 44H79z"))
art.add("white puff 9", circle(64, 64, 10))
art.save()
