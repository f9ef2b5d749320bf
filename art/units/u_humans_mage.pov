// make: size=128x128
#include "kit.inc"
#include "humans.inc"
UnitFrame()
object { HumanMage() rotate z*-14 scale 0.92 translate <-0.15, -0.15, 0> }
