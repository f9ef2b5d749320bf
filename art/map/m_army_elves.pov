// make: size=192x192
#declare Race = "elves";
#include "kit.inc"
#include "elves.inc"
MarchFrame(3.95)
union {
  object { ElfInfantry() rotate z*-14 translate <0.75, -0.75, 0> }
  object { ElfMage() rotate z*-14 translate <-0.70, -0.50, 0> }
  object { ElfArcher() rotate z*-14 translate <-0.62, 0.62, 0> }
  object { ElfInfantry() rotate z*-14 translate <0.42, 0.40, 0> }
  union {
    cylinder { 0, z*2.95, 0.05 texture { Pick(Timbers) } } sphere { z*3.0, 0.10 texture { Gold } }
    object { LeafBanner(0.9, 1.3) rotate z*-45 translate z*2.85 } translate <-0.45, -0.75, 0>
  }
  translate <-0.10, 0.10, 0>
}
