// make: size=128x128
#include "kit.inc"
#include "humans.inc"
UnitFrame()
object { HumanArcher() rotate z*-14 }
