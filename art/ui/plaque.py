from _relief import Relief
from _shapes import box

art = Relief(128, 50, outline=1.5)
art.add("gold even round 3", box(3.5, 3.5, 121, 43, 15))
art.add("navy even low round 5", box(7, 7, 114, 36, 11.5))
art.defs = """
    <linearGradient id="glass" x1="0" x2="0" y1="6" y2="43" gradientUnits="userSpaceOnUse">
        <stop offset="0" stop-color="#02040c" stop-opacity=".85"/><stop offset=".32" stop-color="#060d20" stop-opacity=".6"/>
        <stop offset=".7" stop-color="#0a1530" stop-opacity=".55"/><stop offset="1" stop-color="#2a4a86" stop-opacity=".5"/>
    </linearGradient>"""
art.paint('<rect x="7" y="7" width="114" height="36" rx="11.5" fill="url(#glass)"/>')
art.save(stretched=True)
