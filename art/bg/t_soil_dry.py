# make: size=1024x1024
import sys

from ground import Ground

soil = Ground(1024, 61)
soil.clouds((168, 128, 82), (204, 164, 112), 340, 120, 28)
random = soil.random


def pebble(draw, x, y):
    wide = random.uniform(2.5, 7)
    draw.ellipse([x - wide, y - wide / 2 + 1, x + wide, y + wide / 2 + 2], fill=(150, 112, 70))
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=soil.shade((198, 160, 112), 0.07))


def straw(draw, x, y):
    tint = soil.shade((196, 164, 96), 0.07)
    for _ in range(3):
        foot = x + random.uniform(-5, 5)
        draw.polygon([(foot - 1.5, y), (foot + 1.5, y), (foot + random.uniform(-5, 5), y - random.uniform(5, 9))], fill=tint)


soil.scatter(1500, 12, pebble)
soil.scatter(900, 15, straw)
soil.balance(0.55)
soil.save(sys.argv[1])
