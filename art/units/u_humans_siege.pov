// make: size=128x128
#include "kit.inc"
#include "humans.inc"
UnitFrame()
object { HumanSiege() rotate z*-14 }
