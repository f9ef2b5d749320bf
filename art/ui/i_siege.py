from _relief import Relief
from _shapes import box, circle, line

art = Relief()
art.add("stone puff 8", circle(26, 22, 16))
art.add("wood round 4", "M8 34Q26 48 44 30L48 38Q30 58 10 44z")
art.add("wood round 4", line("M34 44L98 96", 10))
art.add("wood round 4", line("M74 44L56 96M74 44L96 96", 9))
art.add("iron round 3", line("M64 42H84", 9))
art.add("wood round 5", box(12, 86, 106, 15, 4))
for x in (32, 98):
    art.add("iron round 4", circle(x, 104, 17.5))
    art.add("wood round 3", circle(x, 104, 12))
    art.add("iron puff 8", circle(x, 104, 5))
art.save()
