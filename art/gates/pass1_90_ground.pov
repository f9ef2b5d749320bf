// make: size=512x272
#include "kit.inc"
#include "gate.inc"
GateView(0, 0, 0.835, 3.3, PassCloth, PassTiles())
