from _relief import Relief
from _shapes import circle
from _weapons import sword

art = Relief()
sword(art, "translate(66 62) rotate(45) scale(1.24 1.2) translate(-64 -64)")
art.add("steel round 7", circle(45, 83, 38))
art.add("leather round 5", circle(45, 83, 28))
art.add("gold round 4", "M40 55H50V111H40zM17 78H73V88H17z")
art.add("steel round 7", circle(45, 83, 13))
art.add("steel low puff 8", circle(45, 83, 8))
art.save()
