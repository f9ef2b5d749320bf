"""The keys of the chests."""
from _relief import Relief
from _shapes import box, circle, group


def key(metal, jewel):
    art = Relief()
    move = "rotate(45 64 64) translate(64 64) scale(.9) translate(-64 -56)"
    art.add(f"{metal} round 5", group(box(57, 46, 14, 82, 4), box(68, 94, 22, 11, 3), box(68, 111, 17, 12, 3)), move)
    art.add(f"{metal} round 6", group(circle(64, 0, 18), circle(42, 28, 18), circle(86, 28, 18), circle(64, 24, 22)), move)
    art.add(f"{metal} round 4", box(51, 46, 26, 11, 5), move)
    art.add(f"{metal} low bevel 3", circle(64, 20, 15), move)
    art.add(f"{jewel} puff 8", circle(64, 20, 12), move)
    art.save()
