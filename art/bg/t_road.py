# make: size=512x512
import sys

from ground import Ground

road = Ground(512, 8)
road.clouds((150, 118, 78), (190, 156, 108), 150, 40, 10)
random = road.random


def pebble(colour, small, large):
    def paint(draw, x, y):
        wide = random.uniform(small, large)
        high = wide * random.uniform(0.45, 0.6)
        tint = road.shade(colour, 0.1)
        draw.ellipse([x - wide, y - high + 2, x + wide + 1, y + high + 3], fill=(122, 94, 62))
        draw.ellipse([x - wide, y - high, x + wide, y + high], fill=tint)
        light = tuple(min(255, int(part * 1.08)) for part in tint)
        draw.ellipse([x - wide * 0.7, y - high * 0.8, x + wide * 0.4, y + high * 0.2], fill=light)
    return paint


def crumb(draw, x, y):
    draw.ellipse([x - 2.5, y - 1.5, x + 2.5, y + 1.5], fill=road.shade((160, 126, 84), 0.22))


road.scatter(9000, 5, crumb)
road.scatter(900, 20, pebble((182, 154, 114), 4, 8))
road.scatter(260, 30, pebble((196, 176, 142), 8, 14))
road.save(sys.argv[1])
