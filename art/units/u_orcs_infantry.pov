// make: size=128x128
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
UnitFrame()
object { OrcInfantry() rotate z*-14 scale 0.94 translate <-0.04, 0.0, 0> }
