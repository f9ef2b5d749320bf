from _relief import Relief
from _shapes import ellipse, fade, star

art = Relief()
art.add("cyan puff 9", "M64 6C72 32 104 52 104 82A40 40 0 0 1 24 82C24 52 56 32 64 6z")
art.defs = fade("deep", "0 #eaffff 0", "1 #eaffff .8")
art.paint("url(#deep)", ellipse(64, 102, 30, 15))
art.add("white soft bevel 8", star(64, 82, 24, 7, 4))
art.draw("#fff", 6, "M38 84Q38 62 54 46", opacity=0.8)
art.save()
