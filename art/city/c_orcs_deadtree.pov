// make: size=220x300 cut=stand
// A bare tree, painted and hung with charms
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
TreeFrame()
union {
  DeadTree(1.75)
  #for (I, 0, 2)
    cone {
      <0.01, 0.01, 0.26 + I*0.11>, 0.128 - I*0.008, <0.015, 0.01, 0.33 + I*0.11>, 0.123 - I*0.008
      Plain((I = 1 ? Turquoise : WarRed))
    }
  #end
  cylinder { <0.46, 0.04, 0.98>, <0.46, 0.04, 0.76>, 0.012 texture { Rope } }
  object { Skull(0.22) rotate z*30 translate <0.46, 0.04, 0.56> }
  cylinder { <0.16, 0.44, 1.02>, <0.16, 0.44, 0.82>, 0.012 texture { Rope } }
  sphere { <0.16, 0.44, 0.82>, 0.045 Plain(Ochre) }
  union { Feathers(3, 0.26, 150, 210) rotate z*-45 translate <0.16, 0.44, 0.80> }
  rotate z*20
}
