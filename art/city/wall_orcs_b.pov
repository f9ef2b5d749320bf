// make: size=256x320
#declare Race = "orcs";
#include "kit.inc"
#include "walls.inc"
WallFrame()
object { CityWall() }
