from _relief import Relief
from _shapes import circle, ellipse, line

art = Relief(184, 184, outline=3)


def both(shape):
    """Along the upper edge and, mirrored at the diagonal, down the left one."""
    return f'<g>{shape}<g transform="matrix(0 1 1 0 0 0)">{shape}</g></g>'


# The arms run out into the window's border, whose middle lies 29 from the edge.
art.add("gold round 5", both(line("M62 40C70 72 100 84 108 64C112 50 94 46 92 58", 8)))
art.add("gold round 8", both('<path d="M36 10H126Q156 13 178 29Q156 45 126 46Q112 46 100 40Q84 40 72 52L52 62L30 40z"/>'))
art.add("navy low round 3", both('<path d="M74 22H124Q144 23 158 29Q144 35 124 36H112Q98 30 74 32z"/>'))
art.add("gold round 8", circle(37, 37, 29))
art.add("gold low bevel 4", circle(38, 38, 20))
art.add("cyan puff 8", circle(38, 38, 15))
art.paint("#fff", ellipse(0, 0, 5, 3.5), "translate(33 32) rotate(-40)", 0.9)
art.save()
