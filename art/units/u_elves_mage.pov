// make: size=128x128
#declare Race = "elves";
#include "kit.inc"
#include "elves.inc"
UnitFrame()
object { ElfMage() rotate z*-14 }
