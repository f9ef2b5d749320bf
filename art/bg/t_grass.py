# make: size=1024x1024
import sys

from ground import Ground

grass = Ground(1024, 21)
grass.clouds((88, 144, 24), (120, 172, 44), 40, 16, 7)
random = grass.random


def tuft(colour, high, blades=3):
    def paint(draw, x, y):
        tint = grass.shade(colour, 0.06)
        draw.ellipse([x - blades * 2.2, y - 2, x + blades * 2.2, y + 2], fill=(94, 148, 30))
        for _ in range(blades):
            foot = x + random.uniform(-2, 2) * blades
            draw.polygon([(foot - 2, y), (foot + 2, y), (foot + random.uniform(-5, 5), y - high * random.uniform(0.7, 1.2))],
                         fill=tint)
    return paint


def clover(draw, x, y):
    tint = grass.shade((104, 166, 50), 0.05)
    for _ in range(9):
        a, b = x + random.uniform(-13, 13), y + random.uniform(-6, 6)
        draw.ellipse([a - 3, b - 2, a + 3, b + 2], fill=tint)


def flower(draw, x, y):
    tint = ((246, 236, 190), (250, 214, 74), (250, 206, 60))[int(random.integers(3))]
    for _ in range(int(random.integers(1, 4))):
        a, b = x + random.uniform(-9, 9), y + random.uniform(-5, 5)
        draw.ellipse([a - 2.4, b - 1.2, a + 2.4, b + 2.6], fill=(82, 134, 30))
        draw.ellipse([a - 2.4, b - 2.4, a + 2.4, b + 1.4], fill=tint)


grass.scatter(5000, 15, tuft((98, 152, 30), 9))
grass.scatter(900, 20, clover)
grass.scatter(6000, 15, tuft((112, 168, 40), 10))
grass.scatter(1500, 15, tuft((134, 186, 56), 12, 4))
grass.scatter(70, 14, flower)
grass.even(26, (110, 164, 40))
grass.save(sys.argv[1])
