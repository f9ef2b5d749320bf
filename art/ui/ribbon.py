from _relief import Relief
from _shapes import fade, mirrored

TAIL, FOLD, BAND = "M6 30H72V88H6L22 59z", "M46 74H72V88z", "M46 7H214V75H46z"

art = Relief(260, 96, outline=2.5)
art.add("red round 4", mirrored(TAIL, 130))
art.paint("#3a0410", mirrored(TAIL, 130), opacity=0.35)
art.draw("#f0c050", 3, mirrored("M14 36H72M14 82H72", 130))
art.add("red bevel 3", mirrored(FOLD, 130))
art.paint("#24030a", mirrored(FOLD, 130), opacity=0.7)
art.add("red even round 7", BAND)
art.defs = fade("silk", "0 #d83a34 .8", ".34 #8a0f1c .55", ".7 #5a0612 .6", "1 #2a020a .85")
art.paint("url(#silk)", BAND)
art.add("gold even soft round 2.2", "M46 11.5H214V16H46zM46 66H214V70.5H46z")
art.save(stretched=True)
