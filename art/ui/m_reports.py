from _relief import Relief
from _shapes import box, circle, star

art = Relief()
art.add("paper round 4", box(6, 22, 116, 86, 8))
art.paint('<path d="M6 104L52 66H76L122 104V108H6z" fill="#7a4a1a" fill-opacity=".22"/>')
art.add("paper round 4", "M8 26Q10 22 16 22H112Q118 22 120 26L72 74Q64 80 56 74z")
art.add("red round 6", "M64 54Q76 50 82 60Q92 66 86 78Q86 90 74 90Q64 98 54 90Q42 90 42 78Q36 66 46 60Q52 50 64 54z")
art.add("red low bevel 4", circle(64, 73, 15))
art.add("gold soft bevel 6", star(64, 74, 12.5, 5.5))
art.save()
