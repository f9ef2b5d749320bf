from _gem import gem
from _relief import Relief

art = Relief()
gem(art, "green", "translate(8 22) rotate(-16) scale(.56)")
gem(art, "cyan", "translate(68 6) rotate(16) scale(.56)")
gem(art, "pink", "translate(18 44) scale(.92)")
art.save()
