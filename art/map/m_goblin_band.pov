// make: size=176x171
#include "kit.inc"
#include "orcs.inc"
MarchFrame(2.95)
union {
  object { Goblin(0) rotate z*-14 translate <0.45, -0.55, 0> }
  object { Goblin(1) rotate z*-20 translate <-0.50, -0.12, 0> }
  object { Goblin(2) rotate z*-8 translate <0.0, 0.50, 0> }
  translate <-0.14, 0.14, 0>
}
