from _relief import Relief

art = Relief()


def block(x, y, w, h, marks):
    """A hewn stone: its front at (x, y), its top and its right side."""
    d = 14
    art.add("stone bevel 3", f"M{x} {y}l{d} {-d}h{w}l{-d} {d}z")
    art.paint(f'<path d="M{x} {y}l{d} {-d}h{w}l{-d} {d}z" fill="#fffaf0" fill-opacity=".6"/>')
    art.add("stone bevel 3", f"M{x + w} {y}l{d} {-d}v{h}l{-d} {d}z")
    art.paint(f'<path d="M{x + w} {y}l{d} {-d}v{h}l{-d} {d}z" fill="#1a2038" fill-opacity=".55"/>')
    art.add("stone round 5", f"M{x} {y}h{w}v{h}h{-w}z")
    art.paint(f'<path d="{marks}" transform="translate({x} {y})" fill="none" stroke="#3a4054" stroke-opacity=".75" stroke-width="2.600" stroke-linecap="round" stroke-linejoin="round"/>')
    art.paint(f'<path d="{marks}" transform="translate({x + 1.2} {y + 1.8})" fill="none" stroke="#fff" stroke-opacity=".5" stroke-width="1.400" stroke-linecap="round"/>')


block(63, 80, 44, 40, "M44 12L34 16L30 25M12 30l6 2")
block(7, 80, 48, 40, "M0 26L10 24L16 31M30 10l8 3")
block(30, 32, 52, 42, "M52 28L40 25L34 32L28 30M10 10l7 2")
art.save()
