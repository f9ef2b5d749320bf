from _relief import Relief
from _shapes import ellipse

art = Relief()


def log(x, y):
    """Lies from the upper left to its cut end at (x, y)."""
    art.add("wood round 12", f"M{x - 15} {y - 17}L{x - 44} {y - 29}Q{x - 58} {y - 24} {x - 55} {y - 8}Q{x - 53} {y + 2} {x - 46} {y + 5}L{x + 6} {y + 21}z")
    art.paint(f'<path d="M{x - 42} {y - 18}l20 8M{x - 47} {y - 5}l20 8" stroke="#3a1a0a" stroke-opacity=".6" stroke-width="2.4" fill="none" stroke-linecap="round"/>')
    art.add("paper round 3", ellipse(x, y, 19, 21), f"rotate(-12 {x} {y})")
    art.paint(f'<g fill="none" stroke="#9c5a24" stroke-width="2.6" transform="rotate(-12 {x} {y})"><ellipse cx="{x}" cy="{y}" rx="12.5" ry="14"/><ellipse cx="{x}" cy="{y}" rx="6" ry="7"/></g>')


log(62, 44)
log(99, 70)
log(66, 96)
art.save()
