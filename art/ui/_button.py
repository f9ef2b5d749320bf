"""The button skins. Their middle is stretched both ways, so nothing may change across it."""
from _relief import Relief
from _shapes import box, fade


def button(rim, body, bright, deep):
    art = Relief(96, 64, outline=2)
    inner = box(8, 8, 80, 47, 11)
    art.add(f"{rim} even round 4", box(4, 4, 88, 56, 15))
    art.add(f"{body} even soft round 5", inner)
    # Texts are white, so the colour is deep; light falls on the upper edge band and shade lies on the lower one.
    art.defs = fade("light", f"0 {bright} .7", f".3 {bright} 0", f".72 {deep} 0", f"1 {deep} .75")
    art.paint(deep, inner, opacity=0.26)
    art.paint("url(#light)", inner)
    art.draw("#fff", 2, "M17 11.5h62", opacity=0.55)
    art.save(stretched=True)
