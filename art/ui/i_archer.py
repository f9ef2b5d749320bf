from _relief import Relief
from _shapes import line
from _weapons import arrow

art = Relief()
move = "translate(64 64) scale(1.05) translate(-65 -65)"
art.add("white round 2", line("M20 24L104 108", 3.5), move)
art.add("wood round 6", "M12 22Q16 12 26 16C70 8 120 58 112 102Q116 112 106 116Q98 114 99 104C104 66 62 24 24 29Q14 30 12 22z", move)
art.add("gold round 3", "M74 26L102 54L92 62L66 36z", move)
arrow(art, f"{move} translate(0 4) rotate(45 64 64)")
art.save()
