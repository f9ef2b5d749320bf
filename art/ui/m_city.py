from _relief import Relief
from _shapes import box, mirrored

art = Relief()
art.add("stone round 4", "M34 50H42V42H52V50H59V42H69V50H76V42H86V50H94V118H34z")
art.add("wood round 4", "M46 118V86Q46 68 64 68Q82 68 82 86V118z")
art.draw("#241008", 3, "M46 92H82M46 106H82M55 70V118M64 68V118M73 70V118")
art.add("gold round 3", '<path d="M45 119V86Q45 66 64 66Q83 66 83 86V119" fill="none" stroke="#000" stroke-width="6"/>')
art.add("stone round 9", mirrored(box(11, 48, 31, 72, 2)))
art.add("stone round 4", mirrored(box(7, 42, 39, 15, 3)))
art.add("blue bevel 16", mirrored("M26.5 7L46 44H7z"))
art.paint("#1b1012", mirrored("M21 80V70Q25 63 29 70V80z"))
art.draw("#454a58", 3.5, mirrored("M12 94h10M28 104h9M14 112h9M27 66h9"), opacity=0.7)
art.save()
