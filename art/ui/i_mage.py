from _relief import Relief
from _shapes import circle, line, star

art = Relief()
move = "rotate(38 64 64)"
art.add("wood round 5", line("M64 52V122", 11), move)
art.add("gold round 4", "M55 62H73L71 72H57z", move)
art.add("gold round 6", "M64 66C32 66 24 34 42 10C42 34 48 44 64 46C80 44 86 34 86 10C104 34 96 66 64 66z", move)
art.add("violet puff 9", circle(64, 26, 19), move)
art.paint("#fff", circle(78, 28, 5.5), opacity=0.9)
art.add("yellow bevel 6", star(28, 34, 20, 6, 4))
art.add("yellow bevel 5", star(104, 94, 14, 4.5, 4))
art.save()
