# make: size=1024x1024
import sys

from ground import Ground

meadow = Ground(1024, 31)
meadow.clouds((78, 132, 74), (112, 160, 88), 300, 110, 24)
random = meadow.random


def tuft(colour, high):
    def paint(draw, x, y):
        tint = meadow.shade(colour, 0.07)
        for _ in range(random.integers(3, 6)):
            foot = x + random.uniform(-6, 6)
            tip = foot + random.uniform(-6, 6), y - high * random.uniform(0.6, 1.2)
            draw.polygon([(foot - 2, y), (foot + 2, y), tip], fill=tint)
    return paint


def moss(draw, x, y):
    wide = random.uniform(8, 20)
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=meadow.shade((104, 154, 82), 0.05))


def petal(colour):
    def paint(draw, x, y):
        draw.ellipse([x - 3.5, y - 2.5, x + 3.5, y + 2.5], fill=meadow.shade(colour, 0.06))
    return paint


meadow.scatter(700, 30, moss)
meadow.scatter(9000, 20, tuft((82, 136, 74), 9))
meadow.scatter(9000, 20, tuft((104, 156, 84), 11))
meadow.scatter(3000, 20, tuft((134, 180, 102), 10))
meadow.scatter(420, 10, petal((232, 196, 222)))
meadow.scatter(260, 10, petal((240, 240, 228)))
meadow.liven(1.07, 1.27, (0.97, 1.02, 0.95))
meadow.save(sys.argv[1])
