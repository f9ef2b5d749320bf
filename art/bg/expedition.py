# make: size=1240x300
"""The land through which the expedition's road winds: meadows first, then woods, at last mountains.

The game draws road and stages on it, in three rows, and these cover much. So all is small, and lies between them.
"""
import sys
import tempfile

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

sys.path.insert(0, str(__import__("pathlib").Path(__file__).resolve().parents[1] / "map"))
from _peaks import peaks  # noqa: E402
from _woods import AMBER, BUSH, FIR, LIME, OAK, fir, leafy  # noqa: E402
from brush import chance, lay, noise, smooth  # noqa: E402
from town import SPRITES  # noqa: E402

WIDE, HIGH, TIMES = 1240, 300, 2
ROADS = 49, 147, 245


def river_at(y):
    return 494 + 17 * np.sin(y / 31) + 0.10 * y


def land():
    grass = Image.open(SPRITES / "bg/t_grass.jpg").convert("RGB").resize((640, 640), Image.LANCZOS)
    sheet = Image.new("RGB", (WIDE * TIMES, HIGH * TIMES))
    for x in range(0, sheet.width, 640):
        sheet.paste(grass, (x, 0))
    pixels = np.asarray(sheet).astype(np.float32)
    y, x = np.mgrid[0:sheet.height, 0:sheet.width] / TIMES
    grey = pixels @ (0.299, 0.587, 0.114)
    pixels = grey[..., None] + (pixels - grey[..., None]) * 0.72
    meadow = noise(x / 170, y / 90, 3, 3)
    pixels *= 0.92 + 0.30 * meadow[..., None] * np.array((1.2, 0.8, 0.5))
    # Dry and stony towards the end of the road
    dry = smooth(0.35, 1.05, y / HIGH + 0.30 * noise(x / 120, y / 60, 9, 2))[..., None]
    soil = np.array((160, 134, 92)) * (0.86 + 0.30 * (grey / grey.mean())[..., None] * 0.5)
    pixels += (soil - pixels) * 0.70 * dry
    return Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8))


def river(sheet):
    """From the mountains to the meadows; the road crosses it between two stages."""
    course = [(river_at(y) * TIMES, y * TIMES) for y in range(-20, HIGH + 20, 2)]
    for half, colour, blur in ((16, (186, 168, 118), 3), (12, (48, 104, 148), 1.5), (6, (92, 164, 196), 5)):
        mask = Image.new("L", sheet.size)
        draw = ImageDraw.Draw(mask)
        for x, y in course:
            draw.ellipse([x - half * TIMES, y - half * TIMES, x + half * TIMES, y + half * TIMES], fill=255)
        sheet.paste(colour, (0, 0), mask.filter(ImageFilter.GaussianBlur(blur)))


def woods():
    """Where trees stand: leaves in the meadows, firs below them, a few in the mountains."""
    step = 10.5
    for row in range(int(HIGH / 7.4) + 3):
        for column in range(int(WIDE / step) + 2):
            n = 200 * row + column
            x = (column + 0.5 * (row % 2) + 0.5 * (float(chance(n, 0, 4)) - 0.5)) * step
            y = row * 7.4 + 3 * float(chance(n, 1, 4))
            down = y / HIGH
            dense = float(noise(x / 62, y / 34, 21, 2)) + 0.30 * np.exp(-((down - 0.46) / 0.20)**2) - 0.10 - 0.5 * smooth(0.70, 0.9, down)
            road = min(abs(y - 4 - at) for at in ROADS)
            if dense < 0.12 * smooth(26, 8, road) + 0.10 or abs(x - river_at(y)) < 22:
                continue
            firs = smooth(0.18, 0.42, down + 0.22 * float(noise(x / 80, y / 50, 33)))
            if float(chance(n, 2, 4)) < firs:
                kind = "fir"
            else:
                kind = "amber" if float(chance(n, 3, 4)) < 0.10 else "lime" if float(chance(n, 3, 4)) < 0.4 else "oak"
            yield y, x, kind, int(4 * float(chance(n, 4, 4)))


def tree(kind, number):
    size = (0.85 + 0.1 * number) * TIMES
    if kind == "fir":
        return fir(7 + number, FIR, 14 * size, 25 * size)
    return leafy(7 + number, {"oak": OAK, "lime": LIME, "amber": AMBER}[kind], 18 * size, 19 * size)


def ranges():
    """Chains of mountains: where each one's foot is, how high its canvas is, and its summits."""
    for foot, high, cell, tall, seed in ((208, 84, 15, 2.0, 5), (306, 96, 18, 2.2, 9)):
        summits = []
        for i in range(int(WIDE / cell / 1.5) + 2):
            x = (i + 0.6 * (float(chance(i, 0, seed)) - 0.5)) * 1.5 * cell
            strong = float(noise(x / 110, 0.3 * seed, seed + 60, 2)) + (0.12 if foot < 250 else 0.45)
            if strong < 0 or abs(x - river_at(foot - 20)) < 2.6 * cell:
                continue
            size = tall * (0.55 + 0.6 * min(strong, 0.7)) * (0.8 + 0.4 * float(chance(i, 1, seed)))
            summits.append(((x - WIDE / 2) / cell, -0.7 - 0.5 * float(chance(i, 2, seed)), size, 0.9 * size + 0.3))
        with tempfile.NamedTemporaryFile(suffix=".png") as file:
            peaks(file.name, (WIDE * TIMES, high * TIMES), seed=seed, summits=summits, snow=1.55, firs=0, cell=cell * TIMES)
            yield foot, np.asarray(Image.open(file.name)).astype(float) / 255


sheet = land()
river(sheet)
canvas = np.concatenate([np.asarray(sheet) / 255, np.ones((HIGH * TIMES, WIDE * TIMES, 1))], axis=-1)
pictures = {}
things = [(y, x, tree_kind, number) for y, x, tree_kind, number in woods()]
things += [(foot, 0, picture, 0) for foot, picture in ranges()]
for y, x, kind, number in sorted(things, key=lambda one: one[0]):
    if isinstance(kind, str):
        if (kind, number) not in pictures:
            pictures[kind, number] = tree(kind, number)
        picture = pictures[kind, number]
        lay(canvas, picture, int(x * TIMES - picture.shape[1] / 2), int(y * TIMES - 0.95 * picture.shape[0]))
    else:
        kind = np.concatenate([kind[..., :3] * kind[..., 3:], kind[..., 3:]], axis=-1)
        lay(canvas, kind, 0, int(y * TIMES - 0.86 * kind.shape[0]))
Image.fromarray(np.round(np.clip(canvas[..., :3], 0, 1) * 255).astype(np.uint8)).save(sys.argv[1])
