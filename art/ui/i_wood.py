from _relief import Relief
from _shapes import ellipse

art = Relief()


def log(x, y, back=46):
    """Lies from the upper left to its cut end at (x, y)."""
    art.add("wood round 13", f"M{x - 8} {y - 22}L{x - back - 4} {y - 22 - back * 0.42}Q{x - back - 22} {y - 16 - back * 0.42} {x - back - 18} {y + 4 - back * 0.42}Q{x - back - 15} {y + 16 - back * 0.42} {x - back - 4} {y + 20 - back * 0.42}L{x + 4} {y + 22}z")
    art.paint(f'<path d="M{x - back + 2} {y - 12 - back * 0.4}l{back * 0.5} {back * 0.21}M{x - back - 5} {y + 3 - back * 0.4}l{back * 0.45} {back * 0.19}M{x - back + 8} {y + 12 - back * 0.36}l{back * 0.3} {back * 0.125}" stroke="#3a1a0a" stroke-opacity=".7" stroke-width="2.800" fill="none" stroke-linecap="round"/>')
    art.add("paper round 3.5", ellipse(x, y, 20, 23), f"rotate(-8 {x} {y})")
    art.paint(f'<g fill="none" stroke="#a05c22" stroke-width="3" transform="rotate(-8 {x} {y})"><ellipse cx="{x}" cy="{y}" rx="12.500" ry="14.500"/><ellipse cx="{x}" cy="{y}" rx="5.500" ry="6.500"/></g>')


log(101, 73, 44)
log(55, 95, 26)
log(80, 46, 40)
art.save()
