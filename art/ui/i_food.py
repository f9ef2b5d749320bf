from _relief import Relief
from _shapes import ellipse, line

art = Relief()
# Three ears of wheat behind an apple.
for turn in (-30, 0, 30):
    move = f"translate(0 8) rotate({turn} 64 104)"
    art.add("yellow round 2", line("M64 100V40", 4), move)
    for i in range(4):
        y = 50 - i * 10
        art.add("yellow puff 5", ellipse(0, 0, 5.5, 9), f"{move} translate({64 - 7.5} {y}) rotate(-28)")
        art.add("yellow puff 5", ellipse(0, 0, 5.5, 9), f"{move} translate({64 + 7.5} {y}) rotate(28)")
    art.add("yellow puff 5", ellipse(64, 10, 5.5, 10), move)
art.add("red puff 8", "M64 62C50 46 24 54 24 84C24 106 40 122 52 122Q58 122 64 119Q70 122 76 122C88 122 104 106 104 84C104 54 78 46 64 62z")
art.add("wood round 3", line("M64 64Q63 54 70 46", 5))
art.add("green bevel 6", "M68 58Q76 40 100 42Q94 62 68 58z")
art.paint("#fff", ellipse(0, 0, 7, 12), "translate(42 78) rotate(24)", 0.55)
art.save()
