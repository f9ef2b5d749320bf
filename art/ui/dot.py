from _relief import Relief
from _shapes import circle

art = Relief(144, 144, outline=4)
art.add("gold round 9", circle(72, 72, 65))
art.add("red round 16", circle(72, 72, 53))
art.defs = '<linearGradient id="shine" x1="0" x2="0" y1="0" y2="1"><stop offset="0" stop-color="#fff" stop-opacity=".6"/><stop offset="1" stop-color="#fff" stop-opacity="0"/></linearGradient>'
art.paint('<path d="M30 62A43 43 0 0 1 114 62Q72 44 30 62z" fill="url(#shine)"/>')
art.save()
