// make: size=200x160
#include "kit.inc"
StandingFrame(1.6, 0.36) Daylight(true)
object { Bush(0.62, OakGreen) }
