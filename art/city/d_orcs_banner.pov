// make: size=180x340 cut=stand
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
StandingFrame(2.38, 0.10) Daylight(false)
union {
  Stone(<0.18, 0.18, 0.1>, <0, 0, 0.04>, 0) Pole(<0, 0, 0>, <0, 0, 1.30>, 0.03)
  object { Skull(0.20) rotate z*90 translate z*1.26 }
  #for (S, -1, 1, 2) cone { <S*0.08, 0.02, 1.37>, 0.03, <S*0.20, 0.02, 1.52>, 0.003 texture { Ivory } } #end
  object { WarCloth(0.44, 0.80, WarRed) translate z*1.14 }
  rotate z*-45
}
