// make: size=192x192
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
MarchFrame(3.95)
union {
  object { OrcInfantry() rotate z*-14 translate <0.80, -0.80, 0> }
  object { OrcInfantry() rotate z*-14 translate <-0.68, 0.52, 0> }
  object { OrcInfantry() rotate z*-14 translate <0.46, 0.44, 0> }
  object { Goblin(1) scale 1.2 rotate z*-14 translate <-0.72, -0.62, 0> }
  union {
    cylinder { 0, z*2.9, 0.05 texture { Pick(Timbers) } } sphere { z*2.98, 0.17 Plain(<0.92, 0.88, 0.76>) }
    #for (S, -1, 1, 2)
      cone { <S*0.07, -S*0.07, 3.0>, 0.06, <S*0.28, -S*0.28, 3.22>, 0.01 Plain(<0.92, 0.88, 0.76>) }
    #end
    object { WarCloth(0.86, 1.25, WarRed) rotate z*-45 translate z*2.76 } translate <-0.40, -0.80, 0>
  }
  translate <-0.21, 0.21, 0>
}
