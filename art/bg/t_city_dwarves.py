# make: size=1024x1024
import sys

from ground import Ground

stone = Ground(1024, 41)
stone.clouds((112, 112, 108), (144, 142, 132), 280, 90, 20)
random = stone.random


def slab(draw, x, y):
    wide, high = random.uniform(16, 42), random.uniform(9, 18)
    corners = [(x + wide * dx * random.uniform(0.8, 1), y + high * dy * random.uniform(0.8, 1))
               for dx, dy in ((-1, -0.3), (-0.5, -1), (0.5, -1), (1, -0.2), (0.6, 1), (-0.6, 0.9))]
    draw.polygon([(a + 1, b + 4) for a, b in corners], fill=(94, 94, 90))
    draw.polygon(corners, fill=stone.shade((140, 138, 130), 0.06))


def crumb(draw, x, y):
    wide = random.uniform(2, 5)
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=stone.shade((128, 126, 118), 0.14))


def moss(draw, x, y):
    for _ in range(4):
        a, b = x + random.uniform(-9, 9), y + random.uniform(-4, 4)
        draw.ellipse([a - 7, b - 3.5, a + 7, b + 3.5], fill=stone.shade((112, 138, 62), 0.08))


stone.scatter(650, 50, slab)
stone.scatter(7000, 10, crumb)
stone.scatter(700, 20, moss)
stone.liven(1.08, 1.15, (0.95, 1, 1.08))
stone.save(sys.argv[1])
