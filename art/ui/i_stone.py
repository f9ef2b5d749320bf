from _relief import Relief

DEPTH = 14

art = Relief()


def block(x, y, w, h, cracks):
    """A hewn stone: its front at (x, y), its top and its right side."""
    top = f"M{x} {y}l{DEPTH} {-DEPTH}h{w}l{-DEPTH} {DEPTH}z"
    side = f"M{x + w} {y}l{DEPTH} {-DEPTH}v{h}l{-DEPTH} {DEPTH}z"
    art.add("stone bevel 3", top)
    art.paint("#fffaf0", top, opacity=0.6)
    art.add("stone bevel 3", side)
    art.paint("#1a2038", side, opacity=0.55)
    art.add("stone round 5", f"M{x} {y}h{w}v{h}h{-w}z")
    # Each crack has a dark side and one that catches light.
    for shift, colour, width in ((0, "#3a4054", 2.6), (1.5, "#fff", 1.2)):
        art.draw(colour, width, cracks, f"translate({x + shift} {y + shift})", opacity=0.65)


block(63, 80, 44, 40, "M44 12L34 16L30 25M12 30l6 2")
block(7, 80, 48, 40, "M0 26L10 24L16 31M30 10l8 3")
block(30, 32, 52, 42, "M52 28L40 25L34 32L28 30M10 10l7 2")
art.save()
