// make: size=640x344
#include "kit.inc"
#include "_gate.inc"
Gate(PassCloth, PassTiles(), GreyRock, GreyFlat)
