# make: size=2400x1080
"""A wide view of the land: ranges, woods, a river, towns and what waits between them."""
import sys

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from town import SPRITES

random = np.random.default_rng(12)
grass = Image.open(SPRITES / "bg/t_grass.jpg").convert("RGB").resize((700, 700), Image.LANCZOS)
land = Image.new("RGB", (2400, 1080))
for x in range(0, 2400, 700):
    for y in range(0, 1080, 700):
        land.paste(grass, (x, y))


def river(y):
    return 1480 + 260 * np.sin(y / 260) + 70 * np.sin(y / 97)


for colour, wide, blur in (((176, 158, 108), 74, 3), ((70, 138, 168), 54, 2), ((96, 166, 190), 30, 6)):
    mask = Image.new("L", land.size)
    ImageDraw.Draw(mask).line([(river(y), y) for y in range(-40, 1140, 8)], fill=255, width=wide, joint="curve")
    land.paste(colour, (0, 0), mask.filter(ImageFilter.GaussianBlur(blur)))

pieces = [("buildings/b_humans_town_hall", 1130, 700, 330), ("buildings/b_elves_town_hall", 420, 420, 230),
          ("buildings/b_orcs_town_hall", 2080, 420, 230), ("buildings/b_dwarves_town_hall", 1980, 950, 240),
          ("map/m_goblin_camp2", 780, 930, 170), ("map/m_goblin_camp1", 1780, 640, 150), ("map/m_mana_spring", 640, 640, 140),
          ("map/m_ruins", 1700, 300, 150), ("map/m_node_food", 1330, 960, 130), ("map/m_node_gold", 280, 760, 130),
          ("map/m_dragon_lair", 1010, 250, 210), ("map/m_undead_crypt", 2260, 700, 150), ("map/m_army_humans", 1010, 900, 110),
          ("map/m_node_wood", 930, 480, 130), ("map/m_node_stone", 2250, 240, 130)]
taken = [(x, y, size * 0.62) for _, x, y, size in pieces]
for kind, wide, groups in (("m_mountain", 190, 7), ("m_forest", 150, 17)):
    for _ in range(groups):
        middle = random.uniform((0, 120), (2400, 1080))
        for _ in range(7):
            x, y = middle + random.normal(0, (150, 60))
            if abs(x - river(y)) > 120 and all(np.hypot(x - a, (y - b) * 1.5) > far for a, b, far in taken):
                pieces.append((f"map/{kind}", x, y, wide * random.uniform(0.75, 1.2)))
                taken.append((x, y, wide * 0.32))
for name, x, y, wide in sorted(pieces, key=lambda piece: piece[2]):
    picture = Image.open(SPRITES / f"{name}.png").convert("RGBA")
    picture = picture.resize((int(wide), int(wide * picture.height / picture.width)), Image.LANCZOS)
    land.paste(picture, (int(x - wide / 2), int(y - picture.height * 0.86)), picture)

# The far land lies in haze.
haze = np.clip(1 - np.arange(1080) / 420, 0, 1)[:, None, None] * 0.5
pixels = np.asarray(land).astype(float) * (1 - haze) + np.array((206, 222, 226)) * haze
Image.fromarray(pixels.astype(np.uint8)).save(sys.argv[1])
