from _relief import Relief
from _shapes import box

art = Relief(outline=3.5)
art.add("gold round 5", "M6 36L34 70L6 104V84L16 70L6 56z")
art.add("gold round 5", "M32 36L64 70L32 104V84L42 70L32 56z")
# The hourglass is also cut out and shown alone: columns 72 to 125, rows 26 to 120.
glass = "M80 38H117Q118 62 104 73Q118 84 117 108H80Q79 84 93 73Q79 62 80 38z"
art.add("cyan round 7", glass)
art.paint("#eaffff", glass, opacity=0.6)
art.add("orange soft round 4", "M84 54Q98 60 113 54Q110 64 98.5 71Q87 64 84 54z")
art.add("orange soft round 5", "M84 106Q84 94 98.5 86Q113 94 113 106z")
art.draw("#e8650e", 3, "M98.5 70V90")
art.draw("#fff", 3.5, "M86 44Q85 56 90 62M86 102Q85 92 90 86")
art.add("gold round 5", box(76, 30, 45, 12, 5))
art.add("gold round 5", box(76, 104, 45, 12, 5))
art.save()
