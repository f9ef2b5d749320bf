// make: size=128x128
#include "kit.inc"
#include "humans.inc"
UnitFrame()
object { HumanMage() rotate z*-14 scale 0.95 translate <-0.2, -0.2, 0> }
