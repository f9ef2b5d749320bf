// make: size=240x256
#include "kit.inc"
StandingFrame(1.6, 0.13) Daylight(true)
object { DeadTree(1.62) rotate z*70 }
