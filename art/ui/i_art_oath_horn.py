from _relief import Relief
from _shapes import ellipse, line

art = Relief()
# The cord on which it hangs
art.add("red round 4", line("M24 88Q34 36 92 38", 6))
art.add("paper round 16", "M12 76L22 68Q28 88 50 83Q78 70 78 20L116 42Q106 108 56 114Q18 114 12 76z")
for x in (0, 9, 18):
    art.draw("#a87a43", 2.5, "M54 85Q62 99 60 110", f"translate({x} {-x * 0.3})", opacity=0.6)
# Gold at the mouth, in the middle and at the bell
art.add("gold round 5", "M28 85Q37 87 46 85L52 113Q40 115 29 109z")
art.add("gold round 5", "M8 74L22 65L27 77L12 86z")
art.add("gold round 5", "M83 50Q80 62 73 72L99 92Q110 76 113 60z")
art.add("red puff 7", ellipse(92, 70, 7, 7))
art.add("gold round 6", ellipse(96, 31, 26, 15), "rotate(30 96 31)")
art.add("dark low round 5", ellipse(96, 31, 18, 8.5), "rotate(30 96 31)")
art.save()
