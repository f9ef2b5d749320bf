# make: size=1024x1024
import sys

from ground import Ground

# Dark slate: pale walls and golden roads stand out from it.
stone = Ground(1024, 41)
stone.clouds((58, 68, 66), (84, 94, 88), 280, 90, 20)
random = stone.random


def slab(draw, x, y):
    wide, high = random.uniform(16, 46), random.uniform(9, 20)
    corners = [(x + wide * dx * random.uniform(0.8, 1), y + high * dy * random.uniform(0.8, 1))
               for dx, dy in ((-1, -0.3), (-0.5, -1), (0.5, -1), (1, -0.2), (0.6, 1), (-0.6, 0.9))]
    draw.polygon([(a + 1, b + 4) for a, b in corners], fill=(46, 54, 54))
    draw.polygon(corners, fill=stone.shade((90, 100, 96), 0.07))
    draw.line(corners[:4], fill=(112, 122, 116), width=2)


def crumb(draw, x, y):
    wide = random.uniform(2, 5)
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=stone.shade((86, 94, 90), 0.14))


def moss(draw, x, y):
    for _ in range(5):
        a, b = x + random.uniform(-12, 12), y + random.uniform(-5, 5)
        draw.ellipse([a - 8, b - 4, a + 8, b + 4], fill=stone.shade((76, 104, 62), 0.09))


stone.scatter(430, 50, slab)
stone.scatter(4500, 10, crumb)
stone.scatter(520, 25, moss)
stone.liven(1.08, 1.15, (0.95, 1, 1.06))
stone.save(sys.argv[1])
