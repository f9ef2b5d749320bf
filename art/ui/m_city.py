from _relief import Relief
from _shapes import box, mirrored

art = Relief()
art.add("stone round 4", "M34 50H42V42H52V50H59V42H69V50H76V42H86V50H94V118H34z")
art.add("wood round 4", "M46 118V86Q46 68 64 68Q82 68 82 86V118z")
art.paint('<path d="M46 92H82M46 106H82M55 70V118M64 68V118M73 70V118" stroke="#241008" stroke-width="3"/>')
art.add("gold round 3", '<path d="M45 119V86Q45 66 64 66Q83 66 83 86V119" fill="none" stroke="#000" stroke-width="6"/>')
art.add("stone round 9", mirrored(box(11, 48, 31, 72, 2)))
art.add("stone round 4", mirrored(box(7, 42, 39, 15, 3)))
art.add("blue bevel 16", mirrored("M26.5 7L46 44H7z"))
art.paint(mirrored('<path d="M21 80V70Q25 63 29 70V80z" fill="#1b1012"/>'))
art.paint(mirrored('<path d="M12 94h10M28 104h9M14 112h9M27 66h9" stroke="#454a58" stroke-opacity=".7" stroke-width="3.500"/>'))
art.save()
