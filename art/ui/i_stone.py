from _relief import Relief

art = Relief()


def block(x, y, w, h, d=14):
    """A cut stone: front at (x, y), with its top and right side."""
    art.add("stone bevel 3", f"M{x} {y}l{d} {-d * 0.8}h{w}l{-d} {d * 0.8}z")
    art.add("stone bevel 3", f"M{x + w} {y}l{d} {-d * 0.8}v{h}l{-d} {d * 0.8}z")
    art.paint(f'<path d="M{x + w} {y}l{d} {-d * 0.8}v{h}l{-d} {d * 0.8}z" fill="#141a2c" fill-opacity=".45"/>')
    art.add("stone round 4", f"M{x} {y}h{w}v{h}h{-w}z")
    art.paint(f'<path d="M{x} {y}l{d} {-d * 0.8}h{w}l{-d} {d * 0.8}z" fill="#fff" fill-opacity=".4"/>')


block(62, 82, 42, 36)
block(8, 82, 48, 36)
block(32, 40, 50, 36)
art.save()
