// make: size=256x320
#declare Race = "elves";
#include "kit.inc"
#include "walls.inc"
WallFrame()
object { RaceWall(5, -1) translate x*0.022 }
