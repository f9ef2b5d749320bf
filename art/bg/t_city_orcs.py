# make: size=1024x1024
import sys

from ground import Ground

dust = Ground(1024, 51)
dust.clouds((142, 98, 64), (176, 128, 84), 300, 100, 22)
random = dust.random


def crack(draw, x, y):
    points = [(x, y)]
    for _ in range(random.integers(3, 6)):
        points.append((points[-1][0] + random.uniform(-20, 20), points[-1][1] + random.uniform(-9, 9)))
    draw.line([(a, b + 1.5) for a, b in points], fill=(178, 132, 90), width=2)
    draw.line(points, fill=(116, 78, 52), width=3)


def pebble(draw, x, y):
    wide = random.uniform(3, 9)
    draw.ellipse([x - wide, y - wide / 2 + 2, x + wide, y + wide / 2 + 3], fill=(116, 80, 54))
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=dust.shade((172, 134, 98), 0.1))


def dry_tuft(draw, x, y):
    tint = dust.shade((168, 142, 74), 0.1)
    for _ in range(5):
        foot = x + random.uniform(-7, 7)
        draw.polygon([(foot - 2, y), (foot + 2, y), (foot + random.uniform(-7, 7), y - random.uniform(7, 13))], fill=tint)


dust.scatter(420, 100, crack)
dust.scatter(1600, 15, pebble)
dust.scatter(1500, 25, dry_tuft)
dust.liven(1.10, 1.18, (1.03, 1, 0.94))
dust.save(sys.argv[1])
