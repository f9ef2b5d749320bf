from _relief import Relief
from _scroll import scroll

art = Relief()
scroll(art)
art.draw("#7a4a22", 6, "M58 48H92M58 66H92M58 84H80")
for y in (48, 66, 84):
    art.add("green bevel 3", f"M34 {y}l5 -5l5 5l8 -10l5 5l-13 15z")
art.save()
