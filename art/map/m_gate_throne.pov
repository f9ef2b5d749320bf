// make: size=640x344
#include "kit.inc"
#include "_gate.inc"
#declare Stones = StoneFamily(<0.36, 0.34, 0.38>, 1) #declare Mortar = Worn(<0.22, 0.20, 0.23>, 0.3)
#declare Black = PaverFamily(<0.32, 0.30, 0.33>, 1)
Gate(<0.66, 0.10, 0.14>, TileFamily(<0.46, 0.13, 0.15>, 1.4), Black)
