// make: size=640x344
#include "kit.inc"
#include "_gate.inc"
ThroneStone()
Gate(ThroneCloth, ThroneTiles(), BeddedRock(<0.23, 0.21, 0.24>, <0.36, 0.33, 0.36>), Cloudy(<0.44, 0.40, 0.42>, 0.2))
