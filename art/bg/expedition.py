# make: size=1240x300
"""The land through which the expedition's road winds: meadows first, then woods, at last mountains.

The road and its stages are drawn by the game, in three rows. What stands here shows between them.
"""
import sys

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from brush import noise, smooth
from town import SPRITES

WIDE, HIGH, TIMES = 1240, 300, 2
STEP, ROW, FIRST = 124, 93, 43  # from stage to stage, from road to road, and where the first one runs
random = np.random.default_rng(5)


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
    pixels *= 0.90 + 0.30 * meadow[..., None] * np.array((1.2, 0.8, 0.5))
    # Dry and stony towards the end of the road
    dry = smooth(0.25, 1.0, y / HIGH + 0.35 * noise(x / 120, y / 60, 9, 2))[..., None]
    soil = np.array((154, 128, 88)) * (0.86 + 0.30 * (grey / grey.mean())[..., None] * 0.5)
    pixels += (soil - pixels) * 0.72 * dry
    return Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8))


def river(sheet):
    """From the mountains to the meadows; the road crosses it between two stages."""
    course = [((3.5 * STEP + 60 + 16 * np.sin(y / 31) + 0.10 * y) * TIMES, y * TIMES) for y in range(-20, HIGH + 20, 2)]
    for half, colour, blur in ((17, (176, 160, 112), 3), (13, (52, 108, 150), 1.5), (7, (84, 154, 188), 5)):
        mask = Image.new("L", sheet.size)
        draw = ImageDraw.Draw(mask)
        for x, y in course:
            draw.ellipse([x - half * TIMES, y - half * TIMES, x + half * TIMES, y + half * TIMES], fill=255)
        sheet.paste(colour, (0, 0), mask.filter(ImageFilter.GaussianBlur(blur)))


def stand(sheet, name, x, foot, high, tint=1.0):
    picture = Image.open(SPRITES / f"{name}.png").convert("RGBA")
    picture = picture.crop(picture.getbbox())
    size = round(picture.width * high * TIMES / picture.height), round(high * TIMES)
    picture = picture.resize(size, Image.LANCZOS)
    left, top = round(x * TIMES - size[0] / 2), round(foot * TIMES - size[1])
    shade = Image.new("L", sheet.size)
    ImageDraw.Draw(shade).ellipse([left + 0.02 * size[0], foot * TIMES - 0.14 * size[1], left + 1.12 * size[0],
                                   foot * TIMES + 0.05 * size[1]], fill=90)
    sheet.paste((26, 38, 24), (0, 0), shade.filter(ImageFilter.GaussianBlur(5)))
    sheet.paste(picture, (left, top), picture)


sheet = land()
river(sheet)
things = []
KINDS = [("city/tree_oak", "city/tree_autumn", "map/m_forest_a", "city/bush"),
         ("map/m_forest_b", "city/tree_pine", "map/m_forest_c", "city/tree_pine"),
         ("map/m_mountain_a", "map/m_mountain_b", "map/m_mountain_c", "city/tree_pine"),
         ("map/m_mountain_b", "map/m_mountain", "map/m_mountain_a", "map/m_mountain_c")]
SIZES = {"city/bush": 20, "city/tree_oak": 46, "city/tree_autumn": 42, "city/tree_pine": 50}
for row in range(4):
    for column in range(-1, 10):
        if column == 3:
            continue  # the river
        kind = KINDS[row][int(random.integers(4))]
        high = SIZES.get(kind, 56 if "forest" in kind else 68) * random.uniform(0.9, 1.1)
        foot = FIRST + ROW * (row - 1) + 76 + random.uniform(-3, 3)
        x = 60 + (column + 0.5) * STEP + random.uniform(-8, 8)
        things.append((foot, kind, x, high))
        if "mountain" not in kind and "forest" not in kind:
            things.append((foot - 7, kind, x + random.choice((-21, 21)), high * 0.85))
for foot, kind, x, high in sorted(things):
    stand(sheet, kind, x, foot, high)
sheet.save(sys.argv[1])
