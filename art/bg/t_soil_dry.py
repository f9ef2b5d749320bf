# make: size=1024x1024
import sys

from ground import Ground

soil = Ground(1024, 61)
soil.clouds((166, 122, 74), (208, 166, 110), 48, 18, 7)
random = soil.random


def crack(draw, x, y):
    way = random.choice((-1, 1))
    for _ in range(int(random.integers(3, 7))):
        a, b = x + way * random.uniform(6, 15), y + random.uniform(-6, 6)
        draw.line([x, y + 2, a, b + 2], fill=(206, 166, 114), width=2)
        draw.line([x, y, a, b], fill=(140, 98, 58), width=2)
        x, y = a, b


def pebble(draw, x, y):
    wide = random.uniform(2.5, 7)
    draw.ellipse([x - wide, y - wide / 2 + 1, x + wide, y + wide / 2 + 2], fill=(138, 98, 58))
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=soil.shade((206, 168, 120), 0.07))


def straw(draw, x, y):
    tint = soil.shade((212, 176, 92), 0.07)
    draw.ellipse([x - 6, y - 2, x + 6, y + 2], fill=(150, 110, 62))
    for _ in range(4):
        foot = x + random.uniform(-5, 5)
        draw.polygon([(foot - 1.5, y), (foot + 1.5, y), (foot + random.uniform(-6, 6), y - random.uniform(6, 11))], fill=tint)


soil.scatter(800, 100, crack)
soil.scatter(2200, 12, pebble)
soil.scatter(1300, 15, straw)
soil.even(26)
soil.balance(0.55)
soil.save(sys.argv[1])
