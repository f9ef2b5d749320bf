// make: size=256x320
#include "kit.inc"
#include "walls.inc"
WallFrame()
object { CityWall() scale <-1, 1, 1> rotate z*-90 }
