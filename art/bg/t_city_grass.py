# make: size=1024x1024
import sys

from ground import Ground

grass = Ground(1024, 3)
grass.clouds((100, 136, 50), (132, 168, 70), 300, 110, 24)
random = grass.random


def tuft(colour, high):
    def paint(draw, x, y):
        tint = grass.shade(colour, 0.07)
        for _ in range(random.integers(3, 6)):
            foot = x + random.uniform(-6, 6)
            lean = random.uniform(-5, 5)
            tall = high * random.uniform(0.6, 1.2)
            draw.polygon([(foot - 2, y), (foot + 2, y), (foot + lean, y - tall)], fill=grass.shade(tint, 0.07))
    return paint


def clover(draw, x, y):
    tint = grass.shade((106, 150, 60), 0.06)
    for dx, dy in ((-4, 0), (4, 0), (0, -3)):
        draw.ellipse([x + dx - 4, y + dy - 2.5, x + dx + 4, y + dy + 2.5], fill=tint)


def flower(colour):
    def paint(draw, x, y):
        draw.ellipse([x - 4, y - 2, x + 4, y + 4], fill=(74, 108, 38))
        draw.ellipse([x - 4, y - 4, x + 4, y + 2], fill=grass.shade(colour, 0.05))
        draw.ellipse([x - 1.5, y - 2.2, x + 1.5, y + 0.2], fill=(232, 190, 80))
    return paint


grass.scatter(9000, 20, tuft((100, 138, 50), 9))
grass.scatter(12000, 20, tuft((118, 156, 60), 10))
grass.scatter(1500, 10, clover)
grass.scatter(3500, 20, tuft((138, 174, 76), 9))
grass.scatter(150, 10, flower((238, 234, 214)))
grass.scatter(90, 10, flower((226, 200, 96)))
grass.liven(1.10, 1.26, (0.93, 1.04, 0.93))
grass.save(sys.argv[1])
