from _relief import Relief
from _shapes import star

art = Relief()
art.add("cyan puff 9", "M64 6C72 32 104 52 104 82A40 40 0 0 1 24 82C24 52 56 32 64 6z")
art.defs = '<radialGradient id="deep" cx=".5" cy=".8" r=".5"><stop offset="0" stop-color="#eaffff" stop-opacity=".95"/><stop offset="1" stop-color="#7ff0ff" stop-opacity="0"/></radialGradient>'
art.paint('<circle cx="66" cy="92" r="34" fill="url(#deep)"/>')
art.add("white soft bevel 8", star(64, 82, 24, 7, 4))
art.paint('<path d="M38 84Q38 62 54 46" stroke="#fff" stroke-opacity=".8" stroke-width="6" stroke-linecap="round" fill="none"/>')
art.save()
