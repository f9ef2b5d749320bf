from _relief import Relief
from _shapes import circle, line

art = Relief()


def soldier(x, y):
    """Head and shoulders, looking right, with his spear."""
    move = f"translate({x} {y})"
    art.add("wood round 2.5", line("M-20 44L14 -46", 5), move)
    art.add("steel bevel 6", "M19 -60L24 -40L14 -44L7 -47z", move)
    art.add("blue round 8", "M-24 52C-26 28 -14 18 2 18C18 18 26 30 26 52z", move)
    art.add("skin round 6", "M-8 0H17L20 8L17 12V20Q8 26 -8 20z", move)
    art.add("steel round 10", "M-18 8C-20 -14 -8 -22 4 -22C14 -22 20 -14 21 -2H6V16H-6L-14 20z", move)
    art.add("red round 4", "M-20 -4C-24 -26 -4 -34 10 -26C2 -24 -8 -18 -12 -6z", move)


soldier(32, 67)
soldier(62, 68)
soldier(92, 69)
art.save()
