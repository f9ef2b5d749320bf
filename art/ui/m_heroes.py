from _relief import Relief
from _shapes import circle, mirrored

art = Relief()
art.add("red round 8", "M58 34C52 14 70 4 88 8C112 12 122 36 118 66C116 82 108 92 100 96C106 70 98 44 72 36z")
art.add("steel round 14", "M16 66C16 34 38 20 62 20C86 20 108 34 108 66V102Q104 116 88 121L80 92V70H44V92L36 121Q20 116 16 102z")
art.add("dark round 4", "M40 66H84V88L76 112H48L40 88z")
art.add("gold round 4", "M12 58Q62 44 112 58V70Q90 64 69 64V104L62 112L55 104V64Q34 64 12 70z")
art.add("gold round 4", "M56 16H68V54H56z")
art.add("gold puff 8", mirrored(circle(22, 64, 5), 62))
art.save()
