// make: size=512x560
// On the roof stands the crossbow that all others were measured against.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// Lying along x, 2 long, its string drawn
#macro Crossbow()
  union {
    Bar(<-1.0, 0, 0>, <0.82, 0, 0>, 0.20, 0.20, Planks) Bar(<-1.05, 0, -0.08>, <-0.35, 0, -0.06>, 0.24, 0.26, Timbers)
    #for (I, 0, 3)
      object { Block(<-0.55 + I*0.42, -0.12, -0.12>, <-0.47 + I*0.42, 0.12, 0.12>, 0.012, 0) texture { BronzePlate } }
    #end
    #for (S, -1, 1, 2)
      #for (K, 0, 4)
        #local A = <0.80 - K*K*0.026, S*K*0.20, 0.06>; #local B = <0.80 - (K + 1)*(K + 1)*0.026, S*(K + 1)*0.20, 0.06>;
        Limb(A, 0.088 - K*0.010, B, 0.078 - K*0.010)
      #end
      sphere { <0.15, S*1.0, 0.06>, 0.06 texture { Gold } }
      cylinder { <0.15, S*1.0, 0.06>, <-0.36, 0, 0.12>, 0.02 texture { Ivory } }
    #end
    cylinder { <-0.36, 0, 0.14>, <1.0, 0, 0.14>, 0.038 texture { Pick(Timbers) } }
    cone { <0.98, 0, 0.14>, 0.10, <1.28, 0, 0.14>, 0 texture { Steel } }
    object { Gear(0.17, 9) translate <-0.62, 0.14, 0.02> }
    texture { Steel }
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 40)
  Cliffs(0.90, 0.90, 0.0, -1.6, 0.03, 0.92, 0.13)
  object { Portal(0.36, 0.46) OnFront(0, 0, 0.03) }
  #for (S, -1, 1, 2)
    object { Light(0.07, 0.34) OnFront(0, S*0.62, 0.34) } object { Light(0.07, 0.34) OnFront(0, S*0.95, 0.34) }
  #end
  // it turns on a drum of stone
  #local P = <-0.62, -0.62, 0.95>;
  union {
    cylinder { 0, z*0.22, 0.46 texture { Carved[1] } }
    torus { 0.46, 0.035 rotate x*90 translate z*0.18 texture { BronzePlate } }
    cylinder { 0, z*0.50, 0.14 texture { Iron } } translate P
  }
  object { Crossbow() rotate x*38 rotate y*-26 rotate z*128 scale 1.02 translate P + z*0.60 }
  object { Target(0.29) rotate z*-45 translate <-0.78, 0.92, 0.03> }
  object { Target(0.29) rotate z*-45 translate <-0.10, 1.08, 0.03> }
  object { Target(0.29) rotate z*-45 translate <0.95, -0.20, 0.03> }
  object { ClanBanner(0.9, RaceColour) rotate z*-45 translate <-1.12, 1.12, 0.03> }
  object { ClanBanner(0.9, RaceColour) rotate z*-45 translate <1.12, -1.12, 0.03> }
  object { Barrel(0.24) translate <1.10, 0.35, 0.03> }
}
