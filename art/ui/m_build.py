from _relief import Relief
from _shapes import box

art = Relief()
move = "rotate(42 64 64) translate(-1 9) translate(64 64) scale(.93) translate(-64 -64)"
art.add("wood round 7", "M56 36H72L74 124Q64 130 54 124z", move)
art.add("leather round 5", "M55 92H73L74 122Q64 128 54 122z", move)
art.add("steel round 8", "M26 8H92L102 14V38L92 44H26Q20 44 20 38V14Q20 8 26 8z", move)
art.add("gold round 4", box(50, 5, 28, 42, 4), move)
art.save()
