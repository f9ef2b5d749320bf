// make: size=256x320
#declare Race = "orcs";
#include "kit.inc"
#include "_wall_orcs.inc"
WallFrame()
object { OrcWall(5, 1) rotate z*-90 translate y*0.022 }
