// make: size=256x320
#include "kit.inc"
#include "walls.inc"
WallFrame()
object { RaceWall(5, 1) rotate z*-90 translate y*0.022 }
