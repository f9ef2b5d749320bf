// make: size=640x344
#include "kit.inc"
#include "_gate.inc"
#declare Stones = StoneFamily(<0.36, 0.34, 0.38>, 1) #declare Mortar = Worn(<0.22, 0.20, 0.23>, 0.3)
#declare Pavers = PaverFamily(<0.34, 0.32, 0.36>, 1)
Gate(<0.66, 0.10, 0.14>, TileFamily(<0.46, 0.13, 0.15>, 1.4), BeddedRock(<0.23, 0.21, 0.24>, <0.36, 0.33, 0.36>),
    Cloudy(<0.44, 0.40, 0.42>, 0.2))
