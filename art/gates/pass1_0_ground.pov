// make: size=160x480
#include "kit.inc"
#include "gate.inc"
GateView(90, 0, 0.6, 4.6, PassCloth, PassTiles())
