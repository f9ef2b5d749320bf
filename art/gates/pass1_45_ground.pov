// make: size=304x408
#include "kit.inc"
#include "gate.inc"
GateView(-63.4, 0, 0.67, 3.3, PassCloth, PassTiles())
