// make: size=200x190
// Wheels cut from a trunk, a hide over the loot
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
StandingFrame(2.5, 0.24) Daylight(true)
union {
  #for (I, 0, 3) Bar(<-0.70, -0.30 + I*0.20, 0.50>, <0.62, -0.30 + I*0.20, 0.50>, 0.19, 0.07, Planks) #end
  #for (S, -1, 1, 2)
    union {
      cylinder { y*-0.07, y*0.07, 0.37 texture { Bark } } cylinder { y*0.07, y*0.075, 0.32 Plain(<0.84, 0.64, 0.38>) }
      cylinder { y*-0.08, y*0.12, 0.08 texture { Iron } }
      #for (K, 0, 1) box { <-0.32, 0.07, -0.035>, <0.32, 0.095, 0.035> rotate y*(K*90 + 25) texture { Iron } } #end
      translate <-0.06, S*0.46, 0.37>
    }
    Tusk(<0.50, S*0.32, 0.52>, <0.98, S*0.40, 0.36>, <1.18, S*0.20, 0.72>, 0.065)
  #end
  union {
    #local L = array[7][3];
    #for (I, 0, 6)
      #local X = -0.66 + I*0.2; #local L[I][0] = <X, 0.38, 0.54>; #local L[I][1] = <X*0.9, 0.30, 1.35 - 0.10*mod(I, 2)>;
      #local L[I][2] = <X, -0.34, 0.56>;
    #end
    Sewn(L, 4, 3, <0, 0, 0.5>, 0.03, RedHides)
  }
  sphere { 0, 1 scale <0.58, 0.30, 0.36> translate <-0.06, 0, 0.54> texture { Dark } }
  object { Skull(0.36) translate <0.60, 0, 0.54> }
  scale 0.70 rotate z*-8 translate <0.11, 0.27, 0> scale 0.60
}
