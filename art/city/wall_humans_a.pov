// make: size=256x320
#include "kit.inc"
#include "_wall.inc"
WallFrame()
object { WallPiece(5, 1) rotate z*-90 translate y*0.022 }
