// make: size=128x128
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
UnitFrame()
object { OrcSiege() rotate z*-14 }
