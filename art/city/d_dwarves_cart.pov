// make: size=200x190
// A wagon from the mine, heaped with ore
#declare Race = "dwarves";
#include "kit.inc"
#include "../buildings/_dwarves.inc"
StandingFrame(2.5, 0.24) Daylight(true)
union {
  object { Wagon(1.34) }
  #for (I, 0, 22)
    #local A = I*2.4; #local R = sqrt(I/22);
    object {
      Boulders[mod(I, 5)] scale Roll(0.11, 0.16) rotate <I*40, I*70, 0>
      translate <cos(A)*R*0.46, sin(A)*R*0.26, 0.94 + 0.20*(1 - R)>
      #if (mod(I, 3)) texture { Pick(Pavers) } #else texture { Gold } #end
    }
  #end
  object { ClanShield(0.22, RaceColour) translate <0, 0.42, 0.64> }
  Limb(<0.60, 0, 0.44>, 0.045, <1.14, 0, 0.56>, 0.040) Limb(<1.14, -0.20, 0.56>, 0.040, <1.14, 0.20, 0.56>, 0.040)
  texture { BronzePlate } scale 0.70 rotate z*-8 translate <0.02, 0.18, 0> scale 0.60
}
