from _relief import Relief
from _shapes import ellipse, group

art = Relief()


def log(x, y, length):
    """Lies from the upper left, length to the left, to its cut end at (x, y)."""
    rise = length * 0.42
    move = f"translate({x} {y})"
    art.add("wood round 13", f"M-8 -22L{-length - 4} {-22 - rise}q-18 6 -14 26q3 12 14 16L4 22z", move)
    cracks = ((2, -12, 0.5), (-5, 3, 0.45), (8, 14, 0.3))
    grain = "".join(f"M{x - length} {y - rise}l{length * part} {rise * part}" for x, y, part in cracks)
    art.draw("#3a1a0a", 2.8, grain, move, opacity=0.7)
    art.add("paper round 3.5", ellipse(0, 0, 20, 23), f"{move} rotate(-8)")
    art.draw("#a05c22", 3, group(ellipse(0, 0, 12.5, 14.5), ellipse(0, 0, 5.5, 6.5)), f"{move} rotate(-8)")


log(101, 73, 44)
log(55, 95, 26)
log(80, 46, 40)
art.save()
