// make: size=128x128
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
UnitFrame()
object { OrcArcher() rotate z*-14 }
