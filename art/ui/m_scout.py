from _relief import Relief
from _shapes import mirrored

art = Relief()
art.add("green round 10", "M7 121C8 100 22 92 34 88H94C106 92 120 100 121 121z")
art.add("green round 12", "M64 7C92 9 108 34 106 66C106 84 100 96 92 106L64 122L36 106C28 96 22 84 22 66C20 34 36 9 64 7z")
art.paint('<path d="M64 7C92 9 108 34 106 66C106 84 100 96 92 106L64 122L36 106C28 96 22 84 22 66C20 34 36 9 64 7zM7 121C8 100 22 92 34 88H94C106 92 120 100 121 121z" fill="#0d2a20" fill-opacity=".45"/>')
art.add("dark round 6", "M64 26C84 28 92 48 91 68C90 84 84 96 64 110C44 96 38 84 37 68C36 48 44 28 64 26z")
art.add("skin low puff 6", "M64 42C80 42 86 52 86 66C86 84 78 96 64 104C50 96 42 84 42 66C42 52 48 42 64 42z")
art.defs = '<linearGradient id="dusk" x1="0" x2="0" y1="0" y2="1"><stop offset="0" stop-color="#140a12" stop-opacity=".95"/><stop offset=".55" stop-color="#140a12" stop-opacity=".1"/></linearGradient>'
art.paint('<path d="M64 38C82 38 88 52 88 66C88 84 78 98 64 106C50 98 40 84 40 66C40 52 46 38 64 38z" fill="url(#dusk)"/>')
art.add("leather round 6", "M41 76Q52 82 64 76Q76 82 87 76Q86 92 64 108Q42 92 41 76z")
art.paint(mirrored('<path d="M45 65Q53 58 61 67Q52 71 45 65z" fill="#fff"/><circle cx="54" cy="65" r="3.600" fill="#1b3a20"/><path d="M43 58L60 63" stroke="#1b1012" stroke-width="4" stroke-linecap="round"/>'))
art.add("gold puff 8", '<circle cx="64" cy="113" r="7"/>')
art.save()
