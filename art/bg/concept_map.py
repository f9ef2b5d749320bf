# make: size=1600x720
"""A wide view of the land: ranges, woods, a river, towns and what waits between them. Texts lie on its middle."""
import sys

import numpy as np
from PIL import Image, ImageDraw, ImageFilter

from town import SPRITES

WIDE, HIGH = 1600, 720
random = np.random.default_rng(12)


def near(y):
    """Things grow towards the viewer."""
    return 0.55 + 0.75 * y / HIGH


def river(y):
    return 1010 + 150 * np.sin(y / 130 + 0.6) + 40 * np.sin(y / 47)


def half_river(y):
    return 10 + 26 * y / HIGH


def soft(size):
    """Wide spots between 0 and 1."""
    spots = Image.fromarray(random.random((HIGH // size + 2, WIDE // size + 2)).astype(np.float32))
    return np.asarray(spots.resize((WIDE, HIGH), Image.BICUBIC))[..., None]


def paint_land():
    grass = Image.open(SPRITES / "bg/t_grass.jpg").convert("RGB").resize((560, 560), Image.LANCZOS)
    land = Image.new("RGB", (WIDE, HIGH))
    for x in range(0, WIDE, 560):
        for y in range(0, HIGH, 560):
            land.paste(grass, (x, y))
    # Meadows here, dry grass there
    pixels = np.asarray(land).astype(np.float32)
    meadow = soft(180) * 0.7 + soft(60) * 0.3
    pixels *= (0.80, 0.86, 0.95) + meadow * np.array((0.42, 0.22, 0.12))
    return Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8))


def band(land, points, width, colour, blur):
    """A strip through the points, as wide as width(y)."""
    mask = Image.new("L", land.size)
    draw = ImageDraw.Draw(mask)
    for (x, y), (next_x, next_y) in zip(points, points[1:]):
        for k in np.linspace(0, 1, 12):
            a, b, r = x + (next_x - x) * k, y + (next_y - y) * k, width(y)
            draw.ellipse([a - r, b - r * 0.7, a + r, b + r * 0.7], fill=255)
    land.paste(colour, (0, 0), mask.filter(ImageFilter.GaussianBlur(blur)))


def road(land, start, end, bend):
    (x, y), (u, v) = start, end
    points = [(x + (u - x) * k + np.sin(k * np.pi) * bend, y + (v - y) * k + np.sin(k * 9) * 4) for k in np.linspace(0, 1, 30)]
    band(land, points, lambda at: 5 * near(at), (132, 116, 58), 2)
    band(land, points, lambda at: 3 * near(at), (190, 164, 104), 1)


land = paint_land()
course = [(river(y), y) for y in range(-30, HIGH + 60, 10)]
for more, colour, blur in ((9, (120, 138, 60), 5), (5, (206, 188, 132), 2), (0, (52, 126, 164), 1.5), (-7, (76, 158, 190), 5)):
    band(land, course, lambda y, more=more: max(3, half_river(y) + more * near(y)), colour, blur)

pieces, taken = [], []


def put(name, x, y, size, room=0.5):
    pieces.append((name, x, y, size * near(y)))
    taken.append((x, y, size * near(y) * room))


def by_river(name, side, y, size):
    """On the bank: the whole thing stays out of the water."""
    high = size * near(y)
    bank = max(side * river(at) + half_river(at) for at in np.arange(y - 0.6 * high, y + 0.2 * high, 4))
    put(name, side * (bank + 0.52 * high), y, size)


def is_free(x, y, room):
    return (all(abs(x - river(at)) > half_river(at) + 12 + room for at in (y - 2 * room, y - room, y, y + room / 2))
            and all(np.hypot(x - a, (y - b) * 1.6) > far + room for a, b, far in taken))


taken.append((800, 370, 215))  # the texts
put("buildings/b_humans_town_hall", 655, 655, 235)
put("buildings/b_elves_town_hall", 250, 330, 190)
put("buildings/b_orcs_town_hall", 1390, 330, 190)
put("buildings/b_dwarves_town_hall", 1330, 640, 180)
by_river("map/m_ruins", -1, 205, 120)
by_river("map/m_node_food", -1, 290, 115)
by_river("map/m_node_food", 1, 500, 115)
by_river("map/m_mana_spring", 1, 330, 105)
for place in (("map/m_goblin_camp2", 360, 555, 125), ("map/m_goblin_camp1", 1210, 420, 115), ("map/m_node_gold", 130, 520, 105),
              ("map/m_dragon_lair", 640, 210, 150), ("map/m_undead_crypt", 1500, 500, 110), ("map/m_army_humans", 455, 655, 80),
              ("map/m_node_wood", 420, 400, 105), ("map/m_node_stone", 1240, 215, 105)):
    put(*place)
for start, end, bend in (((655, 665), (250, 340), -30), ((655, 665), (360, 565), 20),
                         ((1390, 340), (1330, 640), 40), ((1390, 340), (1210, 420), 0)):
    road(land, start, end, bend)

# Ranges: two rows of peaks along a line
peaks = ("map/m_mountain", "map/m_mountain_b", "map/m_mountain_c", "map/m_mountain_a")
for line in (((-20, 190), (190, 120), (420, 150), (590, 95), (880, 120)), ((1130, 110), (1330, 145), (1620, 100)),
             ((-20, 700), (130, 650), (290, 700)), ((1480, 640), (1620, 590))):
    for (x, y), (u, v) in zip(line, line[1:]):
        steps = int(np.hypot(u - x, v - y) / 42)
        for k in range(steps):
            a, b = x + (u - x) * k / steps, y + (v - y) * k / steps + (-13, 13)[k % 2]
            if is_free(a, b, 30):
                pieces.append((peaks[int(random.integers(4))], a, b, random.uniform(105, 165) * near(b)))
taken += [(x, y, wide * 0.36) for name, x, y, wide in pieces if "mountain" in name]

# Woods close where groves stand side by side
groves = ("map/m_forest", "map/m_forest_a", "map/m_forest_b", "map/m_forest_c")
for x, y, across in ((90, 420, 90), (250, 500, 90), (470, 300, 110), (860, 250, 90), (880, 660, 80), (1130, 590, 60), (1180, 300, 70),
                     (1530, 400, 80), (1480, 240, 120), (180, 250, 110), (1080, 690, 60), (560, 200, 70)):
    for _ in range(22):
        a, b = x + random.normal(0, across * 0.6), y + random.normal(0, across * 0.22)
        if is_free(a, b, 34 * near(b)):
            pieces.append((groves[int(random.integers(4))], a, b, random.uniform(62, 88) * near(b)))

for name, x, y, wide in sorted(pieces, key=lambda piece: piece[2]):
    picture = Image.open(SPRITES / f"{name}.png").convert("RGBA")
    picture = picture.resize((int(wide), int(wide * picture.height / picture.width)), Image.LANCZOS)
    shade = Image.new("L", land.size)
    ImageDraw.Draw(shade).ellipse([x - wide * 0.30, y - wide * 0.13, x + wide * 0.52, y + wide * 0.09], fill=70)
    land.paste((30, 44, 20), (0, 0), shade.filter(ImageFilter.GaussianBlur(wide * 0.05)))
    land.paste(picture, (int(x - wide / 2), int(y - picture.height * 0.86)), picture)

# The far land lies in haze.
haze = np.clip(1 - np.arange(HIGH) / 300, 0, 1)[:, None, None] * 0.55
pixels = np.asarray(land).astype(float) * (1 - haze) + np.array((200, 220, 230)) * haze
Image.fromarray(pixels.astype(np.uint8)).save(sys.argv[1])
