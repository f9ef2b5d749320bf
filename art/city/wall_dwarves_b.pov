// make: size=256x320
#declare Race = "dwarves";
#include "kit.inc"
#include "_wall_dwarves.inc"
WallFrame()
object { DwarfWall(5, -1) translate x*0.022 }
