"""Broad mountains that broke in flat faces: a field of heights, seen from the front as the land is."""
import numpy as np

from _woods import FIR, fir
from brush import chance, lay, noise, painted, ramp, save, shrink, smooth

STONE = (52, 52, 80), (96, 88, 104), (178, 156, 134), (244, 226, 192)
TIMES = 2  # painted so much larger


def _chiselled(high, cell, seed):
    """Each piece of rock takes the slope at its middle. Heights and slopes."""
    piece, near = int(0.34 * cell), int(0.12 * cell)
    height, width = high.shape
    y, x = np.mgrid[0:height, 0:width]
    nearest, px, py = np.full(high.shape, 1e9), np.zeros_like(x), np.zeros_like(y)
    for b in (-1, 0, 1):
        for a in (-1, 0, 1):
            column, row = x // piece + a, y // piece + b
            mx = ((column + chance(column, row, seed)) * piece).astype(int)
            my = ((row + chance(column, row, seed + 1)) * piece).astype(int)
            far = (mx - x)**2 + 0.5 * (my - y)**2  # tall pieces
            is_near = far < nearest
            nearest, px, py = np.where(is_near, far, nearest), np.where(is_near, mx, px), np.where(is_near, my, py)
    at = lambda u, v: high[np.clip(v, 0, height - 1), np.clip(u, 0, width - 1)]
    dx = (at(px + near, py) - at(px - near, py)) / (2 * near)
    dy = (at(px, py + near) - at(px, py - near)) / (2 * near)
    flat = high + np.clip(at(px, py) + dx * (x - px) + dy * (y - py) - high, -0.13, 0.13)
    share = 0.80 * smooth(0.2, 0.7, high)
    broken = np.maximum(0, high * (1 - share) + flat * share)
    own_x, own_y = _slope(broken, 3)
    share *= 0.9
    return broken, (own_x * (1 - share) + dx * share) * cell, (own_y * (1 - share) + dy * share) * cell


def _slope(high, near):
    return ((np.roll(high, -near, 1) - np.roll(high, near, 1)) / (2 * near),
            (np.roll(high, -near, 0) - np.roll(high, near, 0)) / (2 * near))


def _shaded(high, cell):
    """How much of the light other rock takes away. It comes from the upper left."""
    dark = np.zeros_like(high)
    step = 0.1
    while step < 3:
        right, down = int(0.75 * step * cell), int(0.42 * step * cell)
        before = np.zeros_like(high)
        before[down:, right:] = high[:high.shape[0] - down, :high.shape[1] - right]
        dark = np.maximum(dark, smooth(-0.02, 0.16 + 0.05 * step, before - high - step))
        step *= 1.3
    return dark


def _plant(canvas, firs, seed, cell):
    """Some firs along the foot, in twos and threes."""
    solid = canvas[..., 3] > 0.8
    height, width = solid.shape
    feet = []
    for i in range(firs):
        x = int(width * (0.16 + 0.68 * float(chance(i // 3, 1, seed))) + cell * (0.30 * (i % 3) - 0.2))
        if solid[:, min(x, width - 1)].any():
            low = height - 1 - int(np.argmax(solid[::-1, x]))
            feet.append((low - int(cell * (0.02 + 0.22 * float(chance(i, 2, seed)))), x, i))
    for y, x, i in sorted(feet):
        tall = cell * (0.50 + 0.22 * float(chance(i, 3, seed)))
        tree = fir(seed + i, FIR, 0.56 * tall, tall)
        lay(canvas, tree, x - tree.shape[1] // 2, y - tree.shape[0] + int(0.05 * tall))


def peaks(path, size, seed, summits, snow=9, firs=7, cell=70):
    """`summits`: (x, y, height, radius) in cells from the middle of the foot, which is on row 0.86. Snow lies above
    the height `snow`."""
    width, height = size[0] * TIMES, size[1] * TIMES
    cell *= TIMES
    deep = int(1.5 * height)
    y, x = np.mgrid[0:deep, 0:width]
    x, y = (x - width / 2) / cell, (y - (deep - 0.14 * height)) / cell
    bent_x = x + 0.30 * noise(x / 1.1 + 50, y / 1.1 + 50, seed, 2)
    bent_y = y + 0.30 * noise(x / 1.1 + 50, y / 1.1 + 50, seed + 2, 2)
    fold = 1 - 2 * abs(noise(bent_x / 1.3 + 30, bent_y / 1.3 + 30, seed + 4, 2))
    high = np.zeros(x.shape)
    for number, (at_x, at_y, tall, radius) in enumerate(summits):
        dx, dy = bent_x - at_x, 1.25 * (bent_y - at_y)
        far = np.hypot(dx, dy) + 0.001
        fall = np.maximum(0, 1 - far / radius)
        rib = 1 - 2 * abs(noise(dx / far * 1.3 + 9.7 * number + 40, dy / far * 1.3 + 0.5 * far + 40, seed + 6, 2))
        body = 0.55 * fall + 0.45 * fall**2  # steepest at its top
        high = np.maximum(high, tall * body * (0.90 + (0.34 * rib + 0.16 * fold) * smooth(0, 0.30, 1 - fall)))
    crag = 1 - 2 * abs(noise(bent_x / 0.42 + 70, bent_y / 0.42 + 70, seed + 8, 2))
    high += 0.08 * crag * smooth(0.2, 0.9, high)
    # Nothing of it is cut off by the picture's sides.
    high = np.maximum(0, high - 0.08) * smooth(0, 0.5, width / 2 / cell - abs(x) - 0.04)
    high, dx, dy = _chiselled(high, cell, seed + 10)

    dark = _shaded(high, cell)
    length = np.sqrt(dx * dx + dy * dy + 1)
    light = (0.98 * dx + 0.10 * dy + 0.50) / length
    light = light * (1 - 0.7 * dark) + np.minimum(light, 0.02) * 0.7 * dark
    layer = noise(x / 1.6 + 20, high * 4 + 0.4 * noise(x + 20, y + 20, seed + 12), seed + 13, 2)
    colour = ramp(STONE, np.clip(0.38 + 0.66 * light + 0.05 * layer, 0, 1))
    # Grass climbs where it is gentle.
    green = smooth(0.40, 0.62, 1 / length + 0.22 * noise(x * 1.7 + 9, y * 1.7 + 9, seed + 14, 2)) * smooth(0.95, 0.3, high)
    grass = ramp(((52, 76, 42), (98, 124, 52), (158, 170, 78)), np.clip(0.1 + 0.75 * light, 0, 1))
    colour += (grass - colour) * (0.75 * green)[..., None]
    white = smooth(snow, snow + 0.12, high + 0.35 * noise(x * 1.9, y * 1.9, seed + 15, 2)) * smooth(0.12, 0.24, 1 / length)
    frozen = ramp(((128, 150, 204), (222, 232, 248), (255, 253, 246)), smooth(-0.1, 0.4, light))
    colour += (frozen - colour) * white[..., None]
    # It grows out of the ground: no edge where it is low.
    alpha = smooth(0.02, 0.20, high * (1 + 0.5 * noise(x * 3, y * 3, seed + 16)))
    rock = painted(colour, alpha)

    # What stands in front hides what lies behind: each place shows the nearest row that reaches up to it.
    top = np.arange(deep)[:, None] - high * cell
    top = np.minimum.accumulate(top[::-1], axis=0)[::-1]
    canvas = np.zeros((height, width, 4))
    rows = np.arange(height) + deep - height + 0.5
    for column in range(width):
        shown = np.searchsorted(top[:, column], rows, side="right") - 1
        canvas[:, column] = np.where((shown >= 0)[:, None], rock[np.maximum(shown, 0), column], 0)
    _plant(canvas, firs, seed, cell)
    save(shrink(canvas, TIMES), path)
