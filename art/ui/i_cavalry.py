from _relief import Relief
from _shapes import circle, line

art = Relief()
art.add("dark round 5", "M56 14Q40 20 32 36Q20 40 20 56Q10 66 14 82Q6 96 12 108L22 121H46L70 30z")
art.add("leather puff 7", "M30 121C26 88 34 56 54 38L53 10L70 28C86 32 95 44 101 58L117 80C122 90 116 99 107 101C98 103 92 96 82 92C76 96 74 102 76 108L84 121z")
art.paint('<path d="M95 66L117 80C122 90 116 99 107 101C98 103 93 97 88 94Q86 78 95 66z" fill="#f0b98a" fill-opacity=".4"/>')
art.add("gold round 2", line("M57 42Q70 62 83 92M78 72L101 60", 6))
art.add("gold puff 7", circle(80, 73, 6.5))
art.paint('<ellipse cx="80" cy="49" rx="5.5" ry="4.5" transform="rotate(25 80 49)" fill="#120a10"/><circle cx="78.500" cy="47.500" r="1.600" fill="#fff"/><ellipse cx="110" cy="86" rx="3" ry="4.500" transform="rotate(30 110 86)" fill="#2a0f0a"/>')
art.save()
