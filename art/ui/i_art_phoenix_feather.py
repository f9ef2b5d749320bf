from math import atan2, degrees, pi, sin

from _relief import Relief
from _shapes import ellipse, group, line

art = Relief()


def quill(t):
    """A point of the feather's bent axis, from the root (0) to the tip (1), and its direction in degrees."""
    a, b, c = (16, 114), (36, 56), (84, 33)
    x, y = ((1 - t) ** 2 * p + 2 * t * (1 - t) * q + t * t * r for p, q, r in zip(a, b, c))
    dx, dy = (2 * (1 - t) * (q - p) + 2 * t * (r - q) for p, q, r in zip(a, b, c))
    return x, y, degrees(atan2(dy, dx))


def vane(reach, first, count=9):
    """Barbs like small flames on both sides of the axis."""
    barbs = []
    for i in range(count):
        t = first + (1 - first) * i / (count - 1)
        x, y, turn = quill(t)
        long = reach * (0.45 + 0.75 * sin(pi * (0.12 + 0.75 * t)))
        for side in (-1, 1):
            shape = f"M-4 0Q{long * 0.4} {-9 * side} {long} {-2 * side}Q{long * 0.5} {8 * side} -4 {6 * side}z"
            barbs.append(f'<path d="{shape}" transform="translate({x:.1f} {y:.1f}) rotate({turn + side * (54 - 38 * t):.1f})"/>')
    return group(*barbs)


art.add("red round 7", vane(42, 0.26))
art.add("orange soft round 6", vane(30, 0.34))
art.add("yellow soft round 5", vane(17, 0.44))
art.add("gold round 3", line("M12 117Q32 58 68 40", 5.5))
x, y, turn = quill(0.72)
art.add("cyan soft puff 9", ellipse(0, 0, 11, 7.5), f"translate({x} {y}) rotate({turn})")
art.add("navy low puff 9", ellipse(2, 0, 5, 4), f"translate({x} {y}) rotate({turn})")
art.save()
