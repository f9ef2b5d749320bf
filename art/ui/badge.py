from _relief import Relief

art = Relief(120, 144, outline=5)
art.add("gold round 8", "M60 8L112 24V82Q110 114 60 136Q10 114 8 82V24z")
art.add("blue round 10", "M60 24L97 36V81Q95 103 60 120Q25 103 23 81V36z")
art.paint("#fff", "M60 24L97 36V64Q60 50 23 64V36z", opacity=0.16)
art.save()
