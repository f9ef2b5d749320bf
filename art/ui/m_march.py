from _relief import Relief
from _shapes import line

art = Relief()


def soldier(x, y):
    """Looks right, behind his shield, with a spear on his shoulder."""
    move = f"translate({x} {y})"
    art.add("wood round 2.5", line("M-18 40L14 -42", 5), move)
    art.add("steel bevel 6", "M20 -59L25 -37L15 -41L6 -44z", move)
    art.add("leather round 8", "M-24 52C-26 28 -14 18 2 18C18 18 26 30 26 52z", move)
    art.add("skin round 6", "M-8 0H17L20 8L17 12V20Q8 26 -8 20z", move)
    art.add("steel round 10", "M-18 8C-20 -14 -8 -22 4 -22C14 -22 20 -14 21 -2H6V16H-6L-14 20z", move)
    art.add("red round 4", "M-20 -4C-24 -26 -4 -34 10 -26C2 -24 -8 -18 -12 -6z", move)
    art.add("gold round 4", "M-12 26H22V38Q20 50 5 54Q-10 50 -12 38z", move)
    art.add("blue soft round 4", "M-7 31H17V38Q15 46 5 49Q-5 46 -7 38z", move)


soldier(32, 67)
soldier(62, 67)
soldier(92, 67)
art.save()
