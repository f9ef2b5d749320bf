// make: size=256x320
#include "kit.inc"
#include "_wall.inc"
WallFrame()
object { WallPiece(-1) }
