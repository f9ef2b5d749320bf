// make: size=258x464
// Blunt and square, cut from the rock; the hammer stands on its copper dome.
#declare Race = "dwarves";
#include "kit.inc"
#include "../buildings/_dwarves.inc"
StandingFrame(2.083, 0.47) Daylight(false)
#declare Tip = RowHeight(0, 0, 20/H); #declare PillarWide = 0.17;
union {
  #for (K, 0, 1)
    union {
      RockFace(0.82, 0, 0.34) #if (K) rotate z*-90 translate <0.37, 0.38, 0> #else translate <-0.44, 0.37, 0> #end
    }
  #end
  object { Keep(<-0.38, -0.38, 0.30>, <0.38, 0.38, 1.42>, 0.14) }
  #for (K, 0, 1)
    union {
      object { RuneBand(0.60, 0.15) translate z*1.30 } object { ClanCloth(0.34, 0.70, RaceColour) translate z*1.16 }
      #if (K) OnRight(<0.40, 0, 0>) #else OnLeft(<0, 0.40, 0>) #end
    }
  #end
  cylinder { z*1.4, z*1.55, 0.29 texture { BronzePlate } }
  sphere { 0, 0.27 scale <1, 1, 1.15> translate z*1.54 texture { Patina } }
  object { HammerSign scale 0.32*<1.1, 1.3, 1> rotate z*-45 translate z*1.82 texture { Gold } }
  cone { z*2.10, 0.05, z*Tip, 0.018 texture { Gold } }
}
