// make: size=320x320
#include "kit.inc"
MapFrame(1.5)
#declare Wheat = union {
  object { Blades scale <0.5, 0.5, 1> }
  #for (I, 0, 5)
    sphere { 0, 0.075 scale <1, 1, 2.6> translate <Roll(-0.25, 0.25), Roll(-0.25, 0.25), Roll(0.92, 1.15)> }
  #end
};
union {
  Patch(1.5, Earth)
  #for (R, 0, 12)
    #for (I, 0, 12)
      #local P = <-1.14 + I*0.19 + Roll(-0.03, 0.03), -1.14 + R*0.19, 0.03>;
      #if (vlength(P) < 1.22 & !(P.x > 0.05 & P.y > 0.05) & !(P.x < -0.2 & P.y < -0.35))
        object { Wheat scale Roll(0.42, 0.54) rotate z*Roll(0, 360) translate P texture { Straw } }
      #end
    #end
  #end
  // a small mill
  union { Drum(0.42, 0.32, 0.03, 1.1) Cover(ClayTile, ClayTiles, 0.18, 0.15) Spire(0.50, 1.06, 0.62)
    #for (I, 0, 3)
      union {
        Beam(<0, 0, 0>, <0, 0, 0.72>, 0.05, 0.04)
        object { Block(<0.02, -0.01, 0.16>, <0.20, 0.01, 0.72>, 0.01, 0) Cloth(<0.93, 0.88, 0.76>) }
        rotate y*(I*90 + 24) translate <0, 0.44, 1.12>
      }
    #end
    sphere { <0, 0.45, 1.12>, 0.07 texture { Gold } }
    rotate z*-20 translate <-0.58, -0.72, 0> }
  // scarecrow, baskets
  union {
    Pole(<0, 0, 0>, <0, 0, 0.95>, 0.035) Pole(<-0.34, 0, 0.68>, <0.34, 0, 0.68>, 0.03)
    cone { z*0.4, 0.2, z*0.75, 0.11 Cloth(RaceColour) } sphere { z*0.88, 0.13 texture { Straw } }
    cylinder { z*0.95, z*0.97, 0.24 texture { Straw } } cone { z*0.96, 0.14, z*1.14, 0.05 texture { Straw } }
    rotate z*-30 translate <0.40, 0.32, 0.03>
  }
  object { Basket(0.36, <0.85, 0.36, 0.12>) translate <0.85, 0.62, 0.04> }
  object { Sack(0.34, Linen) translate <0.52, 0.92, 0.04> }
  object { Bale(0.42) rotate z*20 translate <0.30, 0.72, 0.04> }
}
