"""The button skins. Their middle is stretched both ways, so nothing may change across it."""
from _relief import Relief
from _shapes import box


def button(rim, body, top, bottom):
    art = Relief(96, 64, outline=2)
    art.add(f"{rim} even round 4", box(4, 4, 88, 56, 15))
    art.add(f"{body} even soft round 5", box(8, 8, 80, 47, 11))
    # Light falls on the upper edge band, shade lies on the lower one.
    art.defs = f"""
        <linearGradient id="light" x1="0" x2="0" y1="8" y2="55" gradientUnits="userSpaceOnUse">
            <stop offset="0" stop-color="{top}" stop-opacity=".7"/><stop offset=".31" stop-color="{top}" stop-opacity="0"/>
            <stop offset=".73" stop-color="{bottom}" stop-opacity="0"/><stop offset="1" stop-color="{bottom}" stop-opacity=".75"/>
        </linearGradient>"""
    art.paint(f'<rect x="8" y="8" width="80" height="47" rx="11" fill="{bottom}" fill-opacity=".26"/>')
    art.paint('<rect x="8" y="8" width="80" height="47" rx="11" fill="url(#light)"/>')
    art.paint('<path d="M17 11.5h62" stroke="#fff" stroke-opacity=".55" stroke-width="2" stroke-linecap="round"/>')
    art.save(stretched=True)
