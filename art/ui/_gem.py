"""A cut stone, seen from the side."""
from _shapes import polygon

# Corners of the table, the girdle and the tip, in a box of 100 x 84.
A, B, C, D, E, F, G, TIP = (24, 0), (50, 0), (76, 0), (0, 28), (30, 30), (70, 30), (100, 28), (50, 84)
FACETS = (
    ((A, D, E), 0.35), ((A, B, E), 0.62), ((B, E, F), 0.28), ((B, C, F), 0.12), ((C, F, G), -0.12),
    ((D, E, TIP), 0.16), ((E, F, TIP), -0.06), ((F, G, TIP), -0.38),
)
EDGES = "M24 0H76L100 28L50 84L0 28zM0 28L30 30H70L100 28M24 0L30 30L50 0L70 30L76 0M30 30L50 84L70 30"


def gem(art, colour, move):
    art.add(f"{colour} bevel 4", polygon((A, C, G, TIP, D)), move)
    for corners, light in FACETS:
        art.paint("#fff" if light > 0 else "#10042a", polygon(corners), move, abs(light))
    art.draw("#fff", 1.5, EDGES, move, 0.45)
