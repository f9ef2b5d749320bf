"""Woods of many small trees. From afar their crowns close to one roof with a ragged edge."""
import numpy as np

from brush import LIGHT, chance, lay, noise, painted, ramp, save, shrink, smooth

OAK = (22, 44, 30), (46, 84, 38), (104, 142, 48), (178, 196, 84)
LIME = (30, 56, 30), (66, 104, 38), (140, 168, 54), (212, 214, 104)
AMBER = (58, 44, 28), (118, 86, 34), (188, 142, 50), (240, 202, 96)
FIR = (14, 36, 32), (30, 70, 44), (76, 120, 56), (150, 176, 82)
BUSH = (34, 58, 30), (74, 108, 42), (136, 160, 62), (200, 204, 104)

TIMES = 2  # painted so much larger


def leafy(seed, colours, wide, tall, has_trunk=True):
    """A crown of round boughs. All trees stand in the middle of their lowest row."""
    width, height = int(wide * 1.3) + 4, int(tall * 1.2) + 4
    y, x = np.mgrid[0:height, 0:width] + 0.5
    middle, foot = width / 2, height - 0.05 * tall
    centre = foot - (0.55 if has_trunk else 0.42) * tall
    u, v = (x - middle) / (wide / 2), (y - centre) / (tall * 0.46)
    luck = lambda i, n: float(chance(i, n, seed))
    boughs = [(0, 0, 0.2, 0.62)]
    for i in range(11):
        angle, reach = 6.283 * (i + 0.7 * luck(i, 0)) / 11, 0.46 + 0.2 * luck(i, 1)
        boughs.append((reach * np.cos(angle), reach * np.sin(angle), 0.25 * luck(i, 2), 0.30 + 0.13 * luck(i, 3)))
    for i in range(5):
        boughs.append((0.7 * (luck(i, 4) - 0.5), 0.7 * (luck(i, 5) - 0.6), 0.62, 0.27 + 0.1 * luck(i, 6)))
    ruffled = 0.05 * noise(x / (0.05 * wide), y / (0.05 * wide), seed + 1)
    top = np.full(x.shape, -9.0)
    facing = np.zeros(x.shape + (3,))
    for across, down, near, radius in boughs:
        dx, dy, r = u - across, v - down, radius + ruffled
        room = r * r - dx * dx - dy * dy
        z = np.sqrt(np.maximum(room, 0))
        is_seen = (room > 0) & (near + z > top)
        top = np.where(is_seen, near + z, top)
        facing = np.where(is_seen[..., None], np.stack([dx / r, dy / r, z / r], axis=-1), facing)
    leaves = noise(x / (0.045 * wide), y / (0.045 * wide), seed + 2)
    value = 0.34 + 0.32 * facing @ LIGHT + 0.26 * (u * LIGHT[0] + v * LIGHT[1]) + 0.12 * leaves
    value += 0.10 * (top - 0.6) - 0.16 * smooth(0.35, 1.0, v)
    value -= 0.22 * smooth(0.55, 0.15, facing[..., 2]) * smooth(-0.2, 0.6, facing[..., 0] + facing[..., 1])
    tree = painted(ramp(colours, value), (top > -8) * 1.0)
    if has_trunk:
        is_trunk = (abs(x - middle) < 0.05 * wide) & (y > centre) & (y < foot) & (top < -8)
        tree = np.where(is_trunk[..., None], painted(ramp(((74, 54, 38), (44, 34, 30)), (x - middle) / wide * 10 + 0.5), 1.0), tree)
    return tree


def fir(seed, colours, wide, tall):
    """Skirts of needles, each under the shade of the one above it."""
    width, height = int(wide * 1.2) + 4, int(tall * 1.12) + 4
    y, x = np.mgrid[0:height, 0:width] + 0.5
    middle, foot = width / 2, height - 0.05 * tall
    tree = np.zeros((height, width, 4))
    for k in range(5):
        t = k / 5
        half = wide / 2 * (1 - 0.80 * t) * (0.92 + 0.16 * float(chance(k, 0, seed)))
        bottom = foot - tall * (0.07 + 0.72 * t)
        peak = bottom - tall * (0.40 - 0.10 * t)
        u = (x - middle) / half
        teeth = 0.035 * tall * abs(noise(x / (0.09 * wide), 3.0 * k, seed + k))
        rim = bottom + 0.30 * half * np.sqrt(np.maximum(0, 1 - u * u)) - teeth
        down = np.clip((y - peak) / (rim - peak), 0, 1)
        is_in = (y <= rim) & (y > peak) & (abs(u) < 0.08 + 0.98 * down**0.85) & (abs(u) < 1)
        needles = noise(x / (0.05 * wide), y / (0.1 * wide), seed + 9)
        value = 0.42 - 0.42 * u + 0.22 * (down - 0.5) + 0.12 * needles + 0.10 * (t - 0.4)
        tree = np.where(is_in[..., None], painted(ramp(colours, value), 1.0), tree)
    return tree


def wood(path, size, seed, firs, amber=0.06, cell=72):
    """A wood as wide as its picture, on row 0.86. `firs` is the share of conifers, `cell` the breadth of a tree."""
    width, height = size[0] * TIMES, size[1] * TIMES
    cell *= TIMES
    luck = lambda i, n: float(chance(i, n, seed))
    kinds = {}

    def tree(kind, number):
        if (kind, number) not in kinds:
            one, big = 10 * number + seed, 0.84 + 0.3 * number / 3
            if kind == "fir":
                kinds[kind, number] = fir(one, FIR, 0.78 * cell * big, 1.34 * cell * big)
            elif kind == "bush":
                kinds[kind, number] = leafy(one, BUSH, 0.50 * cell * big, 0.38 * cell * big, False)
            else:
                colours = {"oak": OAK, "lime": LIME, "amber": AMBER}[kind]
                kinds[kind, number] = leafy(one, colours, 1.0 * cell * big, 1.02 * cell * big)
        return kinds[kind, number]

    # The outline of its ground is round, but bays reach in. Crowns stand higher than their feet.
    middle, base = width / 2, 0.885 * height
    half, deep = width / 2 - 0.62 * cell, (base - 1.42 * cell) / 2
    centre = base - deep
    plants = []
    step = 0.56 * cell
    for row in range(int(2 * deep / (0.40 * cell)) + 2):
        for column in range(int(width / step) + 2):
            n = 100 * row + column
            x = (column + 0.5 * (row % 2) + 0.34 * (luck(n, 0) - 0.5)) * step
            y = centre - deep + row * 0.40 * cell + 0.16 * cell * (luck(n, 1) - 0.5)
            u, v = (x - middle) / half, (y - centre) / deep
            far = np.hypot(u, v) + 0.30 * float(noise(x / (1.9 * cell), y / (1.2 * cell), seed + 40, 2))
            if abs(u) > 1 or abs(v) > 1 or far > 1.0:
                continue
            group = 0.5 + 0.75 * float(noise(x / (1.8 * cell), y / (1.3 * cell), seed + 50))
            kind = "fir" if group < firs else "amber" if luck(n, 2) < amber else "lime" if luck(n, 3) < 0.36 else "oak"
            plants.append((y, x, kind, int(4 * luck(n, 4))))
            if far > 0.80 and v > -0.2 and luck(n, 5) < 0.6:
                plants.append((min(y + 0.24 * cell, base), x + 0.5 * cell * (luck(n, 6) - 0.5), "bush", int(4 * luck(n, 7))))
    plants.sort()
    canvas = np.zeros((height, width, 4))
    # Its own shade closes the gaps between the stems.
    y, x = np.mgrid[0:height, 0:width] + 0.5
    shade = np.zeros((height, width))
    for foot, at, kind, _ in plants:
        r = (0.26 if kind == "bush" else 0.46) * cell
        shade = np.maximum(shade, smooth(1, 0.55, np.hypot(x - at - 0.1 * cell, 2.0 * (y - foot + 0.04 * cell)) / r))
    canvas = painted(np.broadcast_to(np.array([20, 38, 24]) / 255, (height, width, 3)), 0.78 * shade)
    for foot, at, kind, number in plants:
        picture = tree(kind, number)
        lay(canvas, picture, int(at - picture.shape[1] / 2), int(foot - picture.shape[0] + 0.05 * cell))
    save(shrink(canvas, TIMES), path)
