"""The reward chest. Open and closed it stands in the same place, since one turns into the other."""
from _gem import gem
from _relief import Relief
from _shapes import circle, ellipse, mirrored, star

PLANKS = "#1b0a04"


def body(art, wood, metal):
    art.add(f"{wood} round 4", "M14 66H114L110 114Q110 119 104 119H24Q18 119 18 114z")
    art.draw(PLANKS, 2.5, "M16 84H112M17 101H111", opacity=0.55)
    art.add(f"{metal} round 3", mirrored("M25 66H39L41 119H29z"))
    art.add(f"{metal} round 3", "M12 62H116V73H12z")
    art.add(f"{metal} round 3", "M17 108H111L110 115Q109 120 104 120H24Q19 120 18 115z")
    for y in (80, 98):
        art.add(f"{metal} soft puff 7", mirrored(circle(33.5, y, 3)))


def lock(art, metal, jewel):
    art.add(f"{metal} round 4", "M49 56H79V76Q79 88 64 94Q49 88 49 76z")
    art.add(f"{jewel} round 5", circle(64, 70, 8.5))


def closed(wood, metal, jewel):
    art = Relief(zoom=2)
    body(art, wood, metal)
    art.add(f"{wood} round 16", "M12 64V46Q14 24 36 22H92Q114 24 116 46V64z")
    art.draw(PLANKS, 2.5, "M14 49H114M20 35H108", opacity=0.5)
    art.add(f"{metal} round 5", mirrored("M24 64V46Q25 27 33 21H46Q39 29 39 46V64z"))
    art.add(f"{metal} round 3", "M10 56H118V66H10z")
    lock(art, metal, jewel)
    art.save()


def opened(wood, metal, jewel):
    art = Relief(zoom=2)
    art.add(f"{metal} round 4", "M12 64V24Q14 6 34 6H94Q114 6 116 24V64z")
    art.add(f"{wood} low round 6", "M20 64V26Q21 13 36 13H92Q107 13 108 26V64z")
    art.paint("#14060a", "M20 64V26Q21 13 36 13H92Q107 13 108 26V64z", opacity=0.62)
    for x, y in ((32, 56), (96, 56), (50, 47), (80, 48), (64, 40), (40, 58), (88, 60), (64, 56)):
        art.add("gold round 2.5", ellipse(x, y, 13, 11))
        art.add("gold low bevel 2", ellipse(x, y, 8.5, 7))
    gem(art, "pink", "translate(62 32) rotate(8) scale(.3)")
    gem(art, "cyan", "translate(30 42) rotate(-14) scale(.24)")
    body(art, wood, metal)
    lock(art, metal, jewel)
    art.add("white soft bevel 5", star(96, 34, 13, 3.5, 4))
    art.save()
