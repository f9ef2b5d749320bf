# make: size=1024x1024
import sys

from ground import Ground

grass = Ground(1024, 21)
grass.clouds((96, 134, 52), (118, 154, 64), 330, 120, 30)
random = grass.random


def tuft(colour, high):
    def paint(draw, x, y):
        tint = grass.shade(colour, 0.05)
        for _ in range(3):
            foot = x + random.uniform(-5, 5)
            draw.polygon([(foot - 2, y), (foot + 2, y), (foot + random.uniform(-4, 4), y - high)], fill=tint)
    return paint


grass.scatter(9000, 15, tuft((98, 138, 52), 7))
grass.scatter(9000, 15, tuft((114, 152, 62), 8))
grass.scatter(1800, 15, tuft((130, 166, 74), 8))
grass.save(sys.argv[1])
