// make: size=256x320
#declare Race = "elves";
#include "kit.inc"
#include "_wall_elves.inc"
WallFrame()
object { ElfWall(5, -1) translate x*0.022 }
