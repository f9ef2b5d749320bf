from _relief import Relief

art = Relief()


def row(material, count, last, short, long, width):
    """Feathers fanned out from the wing's bend: from the lowest, short ones to the longest at the top."""
    for i in range(count):
        k = i / (count - 1)
        length = short + (long - short) * k
        upper = f"M0 {-width * 0.5}L{length * 0.6} {-width}Q{length} {-width} {length + width * 0.5} {-width * 0.1}"
        lower = f"Q{length} {width} {length * 0.6} {width}L0 {width * 0.5}z"
        art.add(f"{material} round {width * 0.6:.1f}", upper + lower, f"translate(30 34) rotate({88 + (last - 88) * k})")


row("white", 6, -6, 76, 86, 12)
row("cyan", 5, -8, 44, 58, 11)
art.add("gold round 7", "M9 58C4 30 18 10 44 9C66 8 84 14 96 22C76 22 58 24 48 32C38 40 38 58 30 72Q14 74 9 58z")
art.save()
