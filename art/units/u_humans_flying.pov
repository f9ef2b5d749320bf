// make: size=128x128
#include "kit.inc"
#include "humans.inc"
UnitFrame()
object { HumanFlying() rotate z*-14 }
