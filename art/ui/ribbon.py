from _relief import Relief
from _shapes import mirrored

art = Relief(260, 96, outline=2.5)
art.add("red round 4", mirrored("M6 30H72V88H6L22 59z", 130))
art.paint(mirrored('<path d="M6 30H72V88H6L22 59z" fill="#3a0410" fill-opacity=".35"/>', 130))
art.paint(mirrored('<path d="M14 36H72M14 82H72" stroke="#f0c050" stroke-width="3" fill="none"/>', 130))
art.add("red bevel 3", mirrored("M46 74H72V88z", 130))
art.paint(mirrored('<path d="M46 74H72V88z" fill="#24030a" fill-opacity=".7"/>', 130))
art.add("red even round 7", "M46 7H214V75H46z")
art.defs = """
    <linearGradient id="silk" x1="0" x2="0" y1="7" y2="75" gradientUnits="userSpaceOnUse">
        <stop offset="0" stop-color="#d83a34" stop-opacity=".8"/><stop offset=".34" stop-color="#8a0f1c" stop-opacity=".55"/>
        <stop offset=".7" stop-color="#5a0612" stop-opacity=".6"/><stop offset="1" stop-color="#2a020a" stop-opacity=".85"/>
    </linearGradient>"""
art.paint('<path d="M46 7H214V75H46z" fill="url(#silk)"/>')
art.add("gold even soft round 2.2", "M46 11.5H214V16H46zM46 66H214V70.5H46z")
art.save(stretched=True)
