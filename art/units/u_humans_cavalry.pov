// make: size=128x128
#include "kit.inc"
#include "humans.inc"
UnitFrame()
object { HumanCavalry() rotate z*-14 }
