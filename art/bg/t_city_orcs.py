# make: size=1024x1024
import sys

from ground import Ground

# Dark, so that tents and roads glow on it.
dust = Ground(1024, 51)
dust.clouds((108, 54, 56), (145, 79, 73), 300, 100, 22)
random = dust.random


def worn(draw, x, y):
    """Paler earth that many feet have trodden."""
    for _ in range(5):
        a, b = x + random.uniform(-26, 26), y + random.uniform(-10, 10)
        wide = random.uniform(10, 26)
        draw.ellipse([a - wide, b - wide * 0.4, a + wide, b + wide * 0.4], fill=dust.shade((152, 91, 79), 0.05))


def crack(draw, x, y):
    points = [(x, y)]
    for _ in range(random.integers(3, 6)):
        points.append((points[-1][0] + random.uniform(-20, 20), points[-1][1] + random.uniform(-9, 9)))
    draw.line([(a, b + 1.5) for a, b in points], fill=(156, 99, 85), width=2)
    draw.line(points, fill=(72, 36, 38), width=3)


def pebble(draw, x, y):
    wide = random.uniform(3, 9)
    draw.ellipse([x - wide, y - wide / 2 + 2, x + wide, y + wide / 2 + 3], fill=(70, 36, 38))
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=dust.shade((163, 115, 102), 0.1))


def dry_tuft(draw, x, y):
    tint = dust.shade((136, 104, 48), 0.12)
    for _ in range(5):
        foot = x + random.uniform(-7, 7)
        draw.polygon([(foot - 2, y), (foot + 2, y), (foot + random.uniform(-7, 7), y - random.uniform(7, 13))], fill=tint)


dust.scatter(110, 70, worn)
dust.scatter(300, 100, crack)
dust.scatter(1100, 15, pebble)
dust.scatter(1000, 25, dry_tuft)
dust.liven(1.05, 1.32, (1.05, 0.99, 1))
dust.save(sys.argv[1])
