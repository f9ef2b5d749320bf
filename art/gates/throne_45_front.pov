// make: size=304x408
#include "kit.inc"
#include "gate.inc"
ThroneStone()
GateView(-63.4, 1, 0.67, 3.3, ThroneCloth, ThroneTiles())
