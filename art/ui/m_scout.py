from _relief import Relief
from _shapes import circle, fade, group, mirrored

CLOAK = "M7 121C8 100 22 92 34 88H94C106 92 120 100 121 121z"
HOOD = "M64 7C92 9 108 34 106 66C106 84 100 96 92 106L64 122L36 106C28 96 22 84 22 66C20 34 36 9 64 7z"

art = Relief()
art.add("green round 10", CLOAK)
art.add("green round 12", HOOD)
art.paint("#0d2a20", group(HOOD, CLOAK), opacity=0.45)
art.add("dark round 6", "M64 26C84 28 92 48 91 68C90 84 84 96 64 110C44 96 38 84 37 68C36 48 44 28 64 26z")
art.add("skin low puff 6", "M64 42C80 42 86 52 86 66C86 84 78 96 64 104C50 96 42 84 42 66C42 52 48 42 64 42z")
art.defs = fade("dusk", "0 #140a12 .95", ".55 #140a12 .1")
art.paint("url(#dusk)", "M64 38C82 38 88 52 88 66C88 84 78 98 64 106C50 98 40 84 40 66C40 52 46 38 64 38z")
art.add("leather round 6", "M41 76Q52 82 64 76Q76 82 87 76Q86 92 64 108Q42 92 41 76z")
art.paint("#fff", mirrored("M45 65Q53 58 61 67Q52 71 45 65z"))
art.paint("#1b3a20", mirrored(circle(54, 65, 3.6)))
art.draw("#1b1012", 4, mirrored("M43 58L60 63"))
art.add("gold puff 8", circle(64, 113, 7))
art.save()
