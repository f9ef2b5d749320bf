"""A town after the storm: dusk, burnt roofs, fires and smoke."""
import numpy as np
from PIL import Image, ImageChops, ImageDraw, ImageFilter

from town import PLOTS, Town, iso

LEFT, TOP, WIDTH, HEIGHT = 1000, 560, 2200, 990
SIZE = (2400, 1080)


def soft(picture, radius):
    return picture.filter(ImageFilter.GaussianBlur(radius))


def tongue(draw, x, y, high, lean, colour):
    """One flame: round below, drawn out to a bent tip."""
    wide = high * 0.20
    turns = np.linspace(0, np.pi / 2, 9)
    middle, rows = x + lean * np.sin(turns)**3, y - high * np.sin(turns)**1.5
    left = list(zip(middle - wide * np.cos(turns), rows))
    right = list(zip(middle + wide * np.cos(turns)**1.4, rows))
    draw.polygon(left + right[::-1] + [(x, y + wide * 0.8)], fill=colour)


def ruin(race, path):
    random = np.random.default_rng(len(race))
    picture = Town(race, people=False).draw().crop((LEFT, TOP, LEFT + WIDTH, TOP + HEIGHT)).resize(SIZE, Image.LANCZOS)
    pixels = np.asarray(picture).astype(float)
    pixels = pixels.mean(axis=2, keepdims=True) * 0.5 + pixels * 0.5
    pixels = pixels * np.linspace(0.55, 0.85, SIZE[1])[:, None, None] * (0.98, 0.82, 0.76)

    fires = []
    for cell in [*PLOTS.values(), (12.2, 12.4), (14.2, 12.6), (13, 14.8)]:
        x, y = (np.array(iso(*cell)) - (LEFT, TOP)) * SIZE[0] / WIDTH
        for _ in range(2):
            fires.append((x + random.uniform(-80, 80), y - random.uniform(20, 150), random.uniform(26, 70)))
    burnt, glow, smoke = (Image.new("L", SIZE) for _ in range(3))
    flames = Image.new("RGB", SIZE)
    for x, y, size in sorted(fires, key=lambda fire: fire[1]):
        ImageDraw.Draw(burnt).ellipse([x - size * 2, y - size * 1.3, x + size * 2, y + size], fill=200)
        ImageDraw.Draw(glow).ellipse([x - size * 2.2, y - size * 2, x + size * 2.2, y + size], fill=170)
        for step in range(20):
            drift, wide = x + step * size * 0.28 + random.uniform(-14, 14), size * (0.5 + step * 0.13)
            rise = y - size - step * size * 0.62
            ImageDraw.Draw(smoke).ellipse([drift - wide, rise - wide, drift + wide, rise + wide],
                                          fill=max(12, 165 - step * 8))
        for high, colour in ((1.0, (190, 52, 12)), (0.72, (250, 130, 30)), (0.42, (255, 226, 130))):
            for _ in range(9):
                offset = random.normal(0, 0.42)
                tall = size * high * 1.5 * np.exp(-offset**2 * 2) * random.uniform(0.6, 1.1)
                tongue(ImageDraw.Draw(flames), x + offset * size, y, tall, size * random.uniform(0, 0.4), colour)
    pixels *= 1 - np.asarray(soft(burnt, 26))[..., None] / 255 * 0.62
    pixels += np.asarray(soft(glow, 44))[..., None] / 255 * (150, 66, 20)
    result = ImageChops.screen(Image.fromarray(np.clip(pixels, 0, 255).astype(np.uint8)), soft(flames, 2.5))
    result.paste((52, 45, 48), (0, 0), soft(smoke, 16).point(lambda value: min(200, int(value * 1.15))))
    result.save(path)
