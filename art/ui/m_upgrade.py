from _relief import Relief

art = Relief()
art.add("gold round 6", "M64 6L118 60Q120 66 112 67H92V116Q92 121 87 121H41Q36 121 36 116V67H16Q8 66 10 60z")
art.add("green round 9", "M64 20L100 56H81V110H47V56H28z")
art.paint("#fff", "M64 20L100 56H81V62Q64 50 47 70V56H28z", opacity=0.22)
art.save()
