// make: size=256x320
#declare Race = "elves";
#include "kit.inc"
#include "walls.inc"
WallFrame()
object { CityWall() }
