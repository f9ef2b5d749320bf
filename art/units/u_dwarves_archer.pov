// make: size=128x128
#declare Race = "dwarves";
#include "kit.inc"
#include "dwarves.inc"
UnitFrame()
object { DwarfArcher() rotate z*-14 }
