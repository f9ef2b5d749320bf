# make: size=1024x1024
import sys

from ground import Ground

rock = Ground(1024, 71)
rock.clouds((46, 46, 54), (78, 75, 82), 44, 18, 7)
random = rock.random


def slab(draw, x, y):
    wide, high = random.uniform(8, 26), random.uniform(5, 12)
    corners = [(x + wide * dx * random.uniform(0.7, 1), y + high * dy * random.uniform(0.7, 1))
               for dx, dy in ((-1, -0.3), (-0.4, -1), (0.6, -0.9), (1, 0.1), (0.4, 1), (-0.7, 0.8))]
    draw.polygon([(a, b + 4) for a, b in corners], fill=(34, 33, 39))
    draw.polygon(corners, fill=rock.shade((76, 74, 82), 0.1))
    draw.line(corners[:4], fill=rock.shade((94, 91, 100), 0.06), width=2)


def grit(draw, x, y):
    wide = random.uniform(1.5, 4)
    draw.ellipse([x - wide, y - wide / 2, x + wide, y + wide / 2], fill=rock.shade((70, 67, 74), 0.2))


rock.scatter(1300, 40, slab)
rock.scatter(6000, 8, grit)
rock.even(30)
rock.balance(0.25)
rock.save(sys.argv[1])
