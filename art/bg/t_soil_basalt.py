# make: size=1024x1024
import sys

from ground import Ground

rock = Ground(1024, 71)
rock.clouds((52, 52, 60), (76, 74, 80), 320, 100, 24)
random = rock.random


def slab(draw, x, y):
    wide, high = random.uniform(10, 34), random.uniform(6, 14)
    corners = [(x + wide * dx * random.uniform(0.7, 1), y + high * dy * random.uniform(0.7, 1))
               for dx, dy in ((-1, -0.3), (-0.4, -1), (0.6, -0.9), (1, 0.1), (0.4, 1), (-0.7, 0.8))]
    draw.polygon([(a, b + 3) for a, b in corners], fill=(42, 42, 48))
    draw.polygon(corners, fill=rock.shade((72, 71, 78), 0.08))


def grit(draw, x, y):
    wide = random.uniform(1.5, 4)
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=rock.shade((66, 64, 70), 0.16))


rock.scatter(900, 40, slab)
rock.scatter(6000, 8, grit)
rock.balance(0.25)
rock.save(sys.argv[1])
