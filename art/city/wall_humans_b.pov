// make: size=256x320
#include "kit.inc"
#include "_wall.inc"
WallFrame()
object { WallPiece(5, -1) translate x*0.022 }
