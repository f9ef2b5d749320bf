"""The parchment of orders and tasks."""
from _shapes import box


def scroll(art):
    """A sheet between two rolls, upright, in the whole picture."""
    art.add("paper round 3", "M24 20H104V108H24z")
    art.paint("#7a4a1a", "M24 20H104V42H24zM24 100H104V108H24z", opacity=0.3)
    for y in (8, 98):
        art.add("red round 5", box(7, y + 3, 114, 15, 5))
        art.add("paper round 10", box(17, y, 94, 21, 8))
