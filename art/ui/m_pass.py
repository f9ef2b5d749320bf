from _relief import Relief
from _shapes import star

art = Relief()
move = "rotate(-16 64 64) translate(64 64) scale(.85) translate(-64 -64)"
notch = "M2 34Q2 28 8 28H120Q126 28 126 34V52A12 12 0 0 0 126 76V94Q126 100 120 100H8Q2 100 2 94V76A12 12 0 0 0 2 52z"
art.add("gold round 5", notch, move)
art.add("violet low round 4", "M14 38H86V90H14V84Q24 76 24 64Q24 52 14 44z", move)
art.draw("#5a2c08", 4.5, "M95 33V96", move, dash="7 5")
art.add("gold soft bevel 10", star(55, 65, 25, 11.5), move)
art.draw("#8a4a0e", 7, "M106 46V52M106 60V68M106 76V82", move)
art.save()
