from _relief import Relief
from _shapes import mirrored

art = Relief()
art.add("blue round 5", mirrored("M64 34L14 24Q6 24 6 32V104Q6 110 12 110L56 118H64z"))
art.add("gold round 3", mirrored("M6 94V104Q6 110 12 110L26 112.5V104L16 102V94z"))
for i, y in enumerate((6, 3, 0)):
    art.add("paper round 3", mirrored(f"M64 {30 + y}Q44 {10 + y} {14 + i * 2} {16 + y}V{92 + y}Q46 {88 + y} 64 {104 + y}z"))
art.paint("#7a4a1a", mirrored("M64 30Q56 22 48 19V90Q57 94 64 104z"), opacity=0.28)
art.draw("#7a4a22", 4.5, mirrored("M26 32Q42 31 54 40M26 46Q42 45 54 54M26 60Q42 59 54 68M26 74Q42 73 54 82"))
art.add("red round 3", "M82 15L98 14V62L90 54L82 63z")
art.save()
