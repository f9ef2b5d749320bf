from math import cos, pi, sin

from _relief import Relief
from _shapes import circle


def ring(outer, inner):
    """The face behind it is wider than the opening, so no gap can show."""
    return "".join(f"M{192 - r} 192a{r} {r} 0 1 {sweep} {2 * r} 0a{r} {r} 0 1 {sweep} {-2 * r} 0z" for r, sweep in ((outer, 1), (inner, 0)))


art = Relief(384, 384, outline=4)
art.add("gold round 10", ring(186, 143))
art.add("navy low even round 6", ring(175, 157))
art.add("gold round 5", ring(154, 143))
for i in range(8):
    a = pi * i / 4
    art.add("gold puff 7", circle(192 + 166 * sin(a), 192 - 166 * cos(a), 11 if i % 2 else 14))
    if i % 2 == 0:
        art.add("cyan soft puff 7", circle(192 + 166 * sin(a), 192 - 166 * cos(a), 7.5))
art.save()
