// make: size=512x512
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-0.1, -0.1);
union {
  Plot(1.38, Turf) Rim(1.38, 60) Tufts(<-1.2, 0.6, 0.03>, <1.2, 1.2, 0.03>, 40, 0.09)
  // a stretch of wall through a tower
  StoneBox(<-1.28, -0.42, 0.03>, <1.28, 0.2, 1.05>)
  object { Block(<-1.30, -0.46, 1.03>, <1.30, 0.24, 1.11>, 0.02, 0) texture { Stones[1] } }
  union { Battlement(2.56, 0.13, 0.2, 8) translate <-1.28, 0.16, 1.1> }
  union { Battlement(2.56, 0.13, 0.2, 8) translate <-1.28, -0.38, 1.1> }
  StoneBox(<-0.62, -0.62, 0.03>, <0.42, 0.42, 1.62>)
  #for (I, 0, 4)
    object { Block(<-0.60 + I*0.225, 0.40, 1.46>, <-0.50 + I*0.225, 0.53, 1.66>, 0.02, 0.01) texture { Pick(Stones) } }
    object { Block(<0.40, -0.60 + I*0.225, 1.46>, <0.53, -0.50 + I*0.225, 1.66>, 0.02, 0.01) texture { Pick(Stones) } }
  #end
  object { Block(<-0.74, -0.74, 1.62>, <0.54, 0.54, 1.74>, 0.025, 0) texture { Stones[1] } }
  union { Battlement(1.28, 0.13, 0.22, 4) translate <-0.74, 0.47, 1.72> }
  union { Battlement(1.28, 0.13, 0.22, 4) rotate z*-90 translate <0.47, 0.54, 1.72> }
  Cover(ClayTile, BlueTiles, 0.14, 0.125) HipRoof(<-0.60, -0.60, 0>, <0.40, 0.40, 0>, 1.78, Top - 1.90, 0.5, 0)
  sphere { <-0.1, -0.1, Top - 0.08>, 0.06 texture { Gold } }
  object { Pennant(0.36, 0.78, RaceColour) OnLeft(<-0.1, 0.46, 1.30>) }
  object { ArchWindow(0.06, 0.2) OnRight(<0.43, -0.1, 0.9>) }
  #for (S, -1, 1, 2) object { Shield(0.15, RaceColour) OnLeft(<S*0.85 + (S < 0 ? -0.05 : 0.02), 0.23, 0.66>) } #end
  object { Ivy(0.5, 0.9, 50) OnLeft(<0.62, 0.21, 0.03>) } object { Bush(0.2, OakGreen) translate <-1.05, 0.55, 0.03> }
  object { Bush(0.16, OakGreen) translate <0.95, 0.62, 0.03> }
  Flags(<-0.4, 0.6, 0.03>, <0.2, 1.24, 0.03>, 0.18) object { Barrel(0.22) translate <0.5, 0.62, 0.03> }
  object { Crate(0.22) translate <-0.62, 0.72, 0.03> }
}
