from _relief import Relief
from _shapes import line

art = Relief()
art.add("paper round 3", "M6 26L44 12L84 26L122 12V102L84 116L44 102L6 116z")
art.paint("#fff", "M6 26L44 12V102L6 116z", opacity=0.25)
art.paint("#7a4a1a", "M44 12L84 26V116L44 102z", opacity=0.28)
art.add("green low round 3", "M13 40Q26 30 40 34Q54 38 60 30Q74 34 77 46Q72 60 58 60Q46 72 32 66Q14 70 13 56z")
art.add("green low round 3", "M92 42Q104 32 115 34V62Q104 72 92 64z")
art.draw("#2f86c8", 8, "M10 92Q30 78 44 88T84 92Q104 86 118 72")
art.add("stone bevel 6", "M22 58L34 38L46 58z")
art.draw("#a01c18", 5, "M30 100Q46 78 64 76T92 52", dash="9 6")
art.add("wood round 3", line("M88 12V80", 6))
art.add("red round 6", "M90 10Q102 4 112 12T122 12L114 26L120 40Q108 44 100 38T90 40z")
art.save()
