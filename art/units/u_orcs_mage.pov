// make: size=128x128
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
UnitFrame()
object { OrcMage() rotate z*-14 }
