"""A small town laid out of the finished pictures, as the city screen does it.

A cell is a diamond of 128 by 64 pixels.
"""
from pathlib import Path

import numpy as np
from PIL import Image, ImageDraw

SPRITES = Path(__file__).resolve().parents[2] / "assets/sprites"
PLOTS = {"town_hall": (13, 13), "academy": (5.5, 5.5), "mage_tower": (10.5, 5.5), "aerie": (5.5, 10.5),
         "barracks": (18.5, 5.5), "stable": (22.5, 5.5), "archery": (5.5, 18.5), "hospital": (10.5, 19.5),
         "farm": (20, 15.5), "sawmill": (23.5, 15.5), "quarry": (23.5, 19.5), "mine": (15.5, 20.5),
         "market": (22.5, 10), "embassy": (18.8, 23.2), "watchtower": (6, 23)}
ROADS = [((16.5, 16.5), (25.6, 25.6)), ((9.5, 13), (1.2, 13)), ((13, 9.5), (13, 1.2)), ((13, 16.5), (13, 24.5)),
         ((16.5, 13), (24.5, 13)), ((25.4, 25.4), (40, 40))]
# Trees inside the wall; outside grow those of the humans' land as well.
TREES = {"humans": ("tree_oak", "tree_autumn", "bush"), "elves": ("c_elves_tree1", "c_elves_tree2", "c_elves_bush"),
         "dwarves": ("c_dwarves_fir", "c_dwarves_crystal", "c_dwarves_ore"),
         "orcs": ("c_orcs_deadtree", "c_orcs_thorn", "c_orcs_bones")}
DECOR = {"farm": "bed fence", "sawmill": "pile cart", "quarry": "store cart", "mine": "store pile",
         "barracks": "tent fire", "archery": "tent fire", "stable": "fence cart", "market": "cart store", "embassy": "banner banner",
         "watchtower": "fire pile", "academy": "bed banner", "mage_tower": "bed store", "aerie": "pile tent",
         "hospital": "bed tent"}
LEFT, TOP, WIDTH, HEIGHT = -2100, -420, 4200, 2500


def iso(x, y):
    return (x - y) * 64 - LEFT, (x + y) * 32 - TOP


class Town:
    def __init__(self, race, people=True):
        self.race = race
        self.people = people
        self.image = Image.new("RGBA", (WIDTH, HEIGHT))
        self.pieces = []

    def ground(self):
        grass = {"humans": "t_city_grass"}.get(self.race, f"t_city_{self.race}")
        self.tile(grass, 1.4, [(-18, -18), (44, -18), (44, 44), (-18, 44)], (0.89, 0.92, 0.72))
        self.tile(grass, 1.4, [(0, 0), (26, 0), (26, 26), (0, 26)], (1.07, 1.04, 0.86))
        for a, b in ROADS:
            along = np.subtract(b, a) / np.hypot(*np.subtract(b, a))
            side = np.array((-along[1], along[0])) * 0.575
            ends = np.subtract(a, along * 0.35), np.add(b, along * 0.35)
            self.tile("t_road", 0.9, [ends[0] + side, ends[1] + side, ends[1] - side, ends[0] - side], (1.03, 1, 0.9))
        plaza = Image.open(SPRITES / "city/plaza.png").convert("RGBA").resize((1126, 575), Image.LANCZOS)
        x, y = iso(13, 13)
        self.image.alpha_composite(plaza, (int(x) - 563, int(y) - 287))

    def tile(self, name, scale, corners, tint):
        texture = Image.open(SPRITES / f"bg/{name}.jpg").convert("RGB")
        side = int(texture.width * scale)
        pixels = np.asarray(texture.resize((side, side), Image.LANCZOS)).astype(float)
        grey = pixels.mean(axis=2, keepdims=True)
        pixels = np.clip((grey + (pixels - grey) * 0.67) * tint, 0, 255).astype(np.uint8)
        sheet = np.tile(pixels, (HEIGHT // side + 1, WIDTH // side + 1, 1))[:HEIGHT, :WIDTH]
        mask = Image.new("L", (WIDTH, HEIGHT))
        ImageDraw.Draw(mask).polygon([iso(*corner) for corner in corners], fill=255)
        self.image.paste(Image.fromarray(sheet), (0, 0), mask)

    def put(self, name, x, y, wide=None, scale=None, foot=None, flip=False, down=0.0):
        path = SPRITES / f"{name}.png"
        if not path.exists():
            return
        picture = Image.open(path).convert("RGBA")
        scale = scale or wide / picture.width
        foot = picture.height * scale * foot if foot is not None else 6 * scale
        picture = picture.resize((round(picture.width * scale), round(picture.height * scale)), Image.LANCZOS)
        if flip:
            picture = picture.transpose(Image.FLIP_LEFT_RIGHT)
        px, py = iso(x, y)
        corner = round(px - picture.width / 2), round(py + down + foot - picture.height)
        self.pieces.append((py + down, picture, corner))

    def build(self):
        race, random = self.race, np.random.default_rng(7)
        for k in range(0, 26, 2):
            for x, y, kind in ((0, k + 1, "a"), (26, k + 1, "a"), (k + 1, 0, "b"), (k + 1, 26, "b")):
                if max(abs(x - 26), abs(y - 26)) >= 2.6:
                    self.put(f"city/wall_{race}_{kind}", x, y, wide=156.16, foot=0.2)
        towers = {(i, 0) for i in range(0, 26, 6)} | {(0, i) for i in range(0, 26, 6)}
        towers |= {(26, i) for i in range(0, 24, 6)} | {(i, 26) for i in range(0, 24, 6)} | {(26, 23.6), (23.6, 26)}
        for x, y in towers:
            self.put(f"city/tower_{race}", x, y, scale=0.48 if race == "dwarves" else 0.62)
        self.put(f"city/gate_{race}", 26, 26, scale=0.95)
        for key, (x, y) in PLOTS.items():
            side = 5.6 if key == "town_hall" else 3
            self.put(f"buildings/b_{race}_{key}", x, y, wide=side * 128 * 0.92, foot=0.06, down=side * 32 * 0.92)
        for key, kinds in DECOR.items():
            for kind, (dx, dy) in zip(kinds.split(), ((2.35, 0.4), (0.4, 2.35))):
                self.put(f"city/d_{race}_{kind}", PLOTS[key][0] + dx, PLOTS[key][1] + dy, scale=0.42)
        for _ in range(260):
            x, y = random.uniform(-10, 36, 2)
            inside = -0.8 < x < 26.8 and -0.8 < y < 26.8
            plot = any(abs(x - px) < 2.5 and abs(y - py) < 2.5 for px, py in PLOTS.values())
            plaza = 8.6 < x < 17.4 and 8.6 < y < 17.4
            edge = not (1.2 < x < 24.8 and 1.2 < y < 24.8)
            if inside and (plot or plaza or edge or random.random() < 0.4):
                continue
            if not inside and max(-x, -y, x - 26, y - 26) < 4.2 or abs(x - y) < 1.8 and x > 16:
                continue
            kinds = TREES[race] if inside else TREES[race][:2] + ("tree_oak", "tree_pine", "tree_pine", "bush", "rock")
            scale = random.uniform(0.45, 0.6) if inside else random.uniform(0.55, 0.85)
            self.put("city/" + kinds[random.integers(len(kinds))], x, y, scale=scale, flip=random.random() < 0.5)
        for i in range(24 if self.people else 0):
            a, b = ROADS[i % 5]
            x, y = np.add(a, np.subtract(b, a) * random.random()) + random.uniform(-0.3, 0.3, 2)
            self.put(f"units/u_{race}_" + ("infantry", "archer", "mage")[i % 3], x, y, wide=34, foot=0.05, flip=i % 2 == 1)

    def draw(self):
        self.ground()
        self.build()
        for _, picture, (x, y) in sorted(self.pieces, key=lambda piece: piece[0]):
            if -picture.width < x < WIDTH and -picture.height < y < HEIGHT:
                self.image.alpha_composite(picture, (max(x, 0), max(y, 0)), (max(-x, 0), max(-y, 0)))
        return self.image.convert("RGB")
