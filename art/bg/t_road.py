# make: size=512x512
import sys

from ground import Ground

# Trodden earth, as dark as the border that the game lays beside it. Only small spots: large ones would lie
# across the road as bands, since the picture repeats after a few steps.
road = Ground(512, 8)
road.clouds((162, 123, 76), (186, 145, 94), 46, 18, 7)
random = road.random


def pebble(draw, x, y):
    wide = random.uniform(2.5, 6)
    high = wide * random.uniform(0.45, 0.6)
    draw.ellipse([x - wide, y - high + 2, x + wide + 1, y + high + 2], fill=(138, 105, 64))
    draw.ellipse([x - wide, y - high, x + wide, y + high], fill=road.shade((185, 150, 104), 0.07))


def crumb(draw, x, y):
    draw.ellipse([x - 2.5, y - 1.5, x + 2.5, y + 1.5], fill=road.shade((167, 130, 82), 0.12))


def dent(draw, x, y):
    wide = random.uniform(6, 14)
    draw.ellipse([x - wide, y - wide * 0.4, x + wide, y + wide * 0.4], fill=road.shade((155, 119, 73), 0.03))
    draw.ellipse([x - wide + 1, y - wide * 0.4 + 2.5, x + wide - 1, y + wide * 0.4 + 1.5],
                 fill=road.shade((168, 131, 82), 0.03))


road.scatter(240, 20, dent)
road.scatter(7000, 5, crumb)
road.scatter(420, 10, pebble)
road.liven(1, 1.15)
road.save(sys.argv[1])
