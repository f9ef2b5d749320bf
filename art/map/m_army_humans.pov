// make: size=192x192
#include "kit.inc"
#include "humans.inc"
MarchFrame(3.95)
union {
  object { HumanInfantry() rotate z*-14 translate <0.75, -0.75, 0> }
  object { HumanMage() rotate z*-14 translate <-0.75, -0.55, 0> }
  object { HumanArcher() rotate z*-14 translate <-0.62, 0.62, 0> }
  object { HumanInfantry() rotate z*-14 translate <0.42, 0.40, 0> }
  // the colours
  union {
    cylinder { 0, z*2.95, 0.05 texture { Pick(Timbers) } } sphere { z*3.0, 0.10 texture { Gold } }
    object { Pennant(0.9, 1.1, RaceColour) rotate z*-45 translate z*2.85 } translate <-0.45, -0.75, 0>
  }
  translate <-0.07, 0.07, 0>
}
