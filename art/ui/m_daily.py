from _relief import Relief
from _shapes import box, mirrored, star

art = Relief()
art.add("paper round 5", box(9, 18, 110, 103, 12))
art.add("red round 6", "M9 48V30Q9 18 21 18H107Q119 18 119 30V48z")
art.add("iron round 4", mirrored(box(32, 6, 11, 28, 5)))
for row in range(3):
    for column in range(4):
        art.paint("#a8753c", box(21 + column * 23, 56 + row * 20, 17, 14, 3), opacity=0.55)
art.add("gold bevel 10", star(64, 87, 33, 15))
art.save()
