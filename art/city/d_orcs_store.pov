// make: size=200x200 cut=stand
// Painted pots, a drum, and what is left of dinner
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
StandingFrame(2.5, 0.34) Daylight(true)
union {
  object { Pot(0.46, <0.72, 0.34, 0.20>) translate <-0.20, -0.14, 0> }
  object { Pot(0.36, Turquoise) translate <0.20, -0.18, 0> }
  object { WarDrum(0.34, WarRed) translate <0.18, 0.20, 0> }
  object { Sack(0.28, Tan) translate <-0.18, 0.22, 0> }
  object { Skull(0.15) rotate z*40 translate <0.0, 0.38, 0> }
  scale 0.86
}
