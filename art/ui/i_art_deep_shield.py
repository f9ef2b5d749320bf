from _relief import Relief
from _shapes import circle, line, mirrored

art = Relief()
art.add("bronze round 6", "M64 6Q90 20 116 20Q122 92 64 122Q6 92 12 20Q38 20 64 6z")
art.add("blue round 8", "M64 19Q86 30 106 31Q108 84 64 109Q20 84 22 31Q42 30 64 19z")
art.defs = '<linearGradient id="deep" x1="0" x2="0" y1="0" y2="1"><stop offset="0" stop-color="#7ff0ff" stop-opacity=".5"/><stop offset="1" stop-color="#04103a" stop-opacity=".75"/></linearGradient>'
art.paint('<path d="M64 19Q86 30 106 31Q108 84 64 109Q20 84 22 31Q42 30 64 19z" fill="url(#deep)"/>')
for y, width in ((74, 6), (90, 6)):
    art.paint(f'<path d="M14 {y}q8.300 -9 16.600 0t16.600 0t16.600 0t16.600 0t16.600 0t16.600 0" fill="none" stroke="#9ff4ff" stroke-opacity=".6" stroke-width="{width}"/>')
# A trident with a pearl.
art.add("gold round 4", line("M64 46V100", 8))
art.add("gold round 4", mirrored(line("M64 62Q86 62 86 42", 7)))
art.add("gold bevel 6", "M64 24L73 42L64 50L55 42z")
art.add("gold bevel 5", mirrored("M86 30L93 44H79z"))
art.add("white puff 9", circle(64, 64, 10))
art.save()
