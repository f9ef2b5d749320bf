// make: size=640x344
#include "kit.inc"
#include "_gate.inc"
Gate(<0.86, 0.80, 0.66>, TileFamily(<0.42, 0.44, 0.52>, 1.5), GreyRock, GreyFlat)
