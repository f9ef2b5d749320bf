from _relief import Relief

art = Relief()


def row(material, count, first, last, short, long, width):
    """Feathers fanned out from the wing's bend, the lowest at the back."""
    for i in range(count):
        k = i / (count - 1)
        length = short + (long - short) * k
        art.add(f"{material} round {width * 0.55:.1f}",
                f"M0 {-width * 0.45}L{length - width} {-width}Q{length + width * 0.6} {-width * 0.7} {length} {width * 0.3}Q{length - width} {width} {length * 0.6} {width}L0 {width * 0.45}z",
                f"translate(30 42) rotate({first + (last - first) * k})")


row("white", 7, 92, -14, 62, 92, 10)
row("yellow", 6, 96, -18, 38, 60, 9)
art.add("yellow puff 6", "M12 70C4 40 22 14 52 14C66 14 76 20 78 26C60 28 50 36 46 48C42 62 36 76 24 82Q14 80 12 70z")
art.save()
