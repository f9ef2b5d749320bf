// make: size=192x192
#declare Race = "dwarves";
#include "kit.inc"
#include "dwarves.inc"
MarchFrame(4.15)
union {
  object { DwarfInfantry() rotate z*-14 translate <0.75, -0.75, 0> }
  object { DwarfMage() rotate z*-14 translate <-0.70, -0.50, 0> }
  object { DwarfArcher() rotate z*-14 translate <-0.62, 0.62, 0> }
  object { DwarfInfantry() rotate z*-14 translate <0.42, 0.40, 0> }
  union {
    cylinder { 0, z*2.95, 0.05 texture { Pick(Timbers) } } sphere { z*3.0, 0.10 texture { Gold } }
    object { ClanCloth(0.9, 1.2, RaceColour) rotate z*-45 translate z*2.85 } translate <-0.45, -0.75, 0>
  }
  translate <-0.03, 0.03, 0>
}
