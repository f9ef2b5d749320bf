// make: size=512x704
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-0.2, -0.2);
union {
  Plot(1.38, Earth) Rim(1.38, 46)
  // a stone foot, a timber shaft, a lookout on top
  StoneBox(<-0.82, -0.82, 0.03>, <0.42, 0.42, 0.85>) StoneBox(<-0.72, -0.72, 0.85>, <0.32, 0.32, 2.0>)
  object { Block(<-0.78, -0.78, 0.83>, <0.38, 0.38, 0.91>, 0.03, 0.01) texture { Stones[1] } }
  #for (I, 0, 3)
    #local P = -0.74 + I*0.36; Beam(<P, 0.2, 1.72>, <P, 0.52, 2.04>, 0.08, 0.08)
    Beam(<0.2, P, 1.72>, <0.52, P, 2.04>, 0.08, 0.08)
  #end
  #for (I, 0, 9) Bar(<-1.0 + I*0.165, -1.0, 2.08>, <-1.0 + I*0.165, 0.62, 2.08>, 0.155, 0.06, Planks) #end
  // the rail, hung with shields
  #for (I, 0, 10)
    Bar(<-0.98 + I*0.156, 0.57, 2.08>, <-0.98 + I*0.156, 0.57, 2.42>, 0.14, 0.045, Planks)
    Bar(<0.57, -0.98 + I*0.156, 2.08>, <0.57, -0.98 + I*0.156, 2.42>, 0.14, 0.045, Planks)
  #end
  Beam(<-1.04, 0.57, 2.44>, <0.62, 0.57, 2.44>, 0.08, 0.06) Beam(<0.57, -1.04, 2.44>, <0.57, 0.6, 2.44>, 0.08, 0.06)
  #for (I, 0, 1)
    object { Shield(0.14, RaceColour) OnLeft(<-0.55 + I*0.7, 0.60, 2.27>) }
    object { Shield(0.14, RaceColour) OnRight(<0.60, -0.55 + I*0.7, 2.27>) }
  #end
  #for (I, 0, 1)
    #for (K, 0, 1) Beam(<-0.94 + I*1.47, -0.94 + K*1.47, 2.1>, <-0.94 + I*1.47, -0.94 + K*1.47, 3.06>, 0.1, 0.1) #end
  #end
  // the alarm bell
  union {
    lathe { linear_spline 6, <0.03, 0.28>, <0.11, 0.25>, <0.14, 0.1>, <0.2, 0>, <0.17, 0>, <0.03, 0.2> rotate x*90 }
    sphere { z*-0.02, 0.045 } texture { Gold } scale 1.25 translate <-0.05, 0.05, 2.56>
  }
  Beam(<-0.94, 0.05, 2.98>, <0.53, 0.05, 2.98>, 0.08, 0.08)
  Cover(ClayTile, ClayTiles, 0.15, 0.13)
  HipRoof(<-1.14, -1.14, 0>, <0.74, 0.74, 0>, 2.98, Top - 3.10, 0.94, 0)
  sphere { <-0.2, -0.2, Top - 0.08>, 0.07 texture { Gold } }
  object { Door(0.3, 0.52) OnLeft(<-0.2, 0.43, 0.04>) } object { ArchWindow(0.06, 0.18) OnLeft(<-0.2, 0.33, 1.24>) }
  object { ArchWindow(0.06, 0.18) OnRight(<0.33, -0.2, 1.24>) }
  object { ArchWindow(0.06, 0.16) OnRight(<0.43, -0.2, 0.38>) }
  object { Pennant(0.3, 0.62, RaceColour) OnLeft(<-0.52, 0.36, 1.70>) }
  object { Pennant(0.3, 0.62, RaceColour) OnRight(<0.36, -0.52, 1.70>) }
  // the beacon's wood, a spyglass, stores
  object { LogPile(0.5, 0.07, 3) rotate z*90 translate <0.98, -0.2, 0.03> }
  object { Crate(0.24) translate <0.62, 0.95, 0.03> } object { Barrel(0.24) translate <0.92, 0.95, 0.03> }
  object { Crate(0.18) translate <0.76, 1.16, 0.03> }
  object { Rack(0.44, 3) translate <-0.9, 0.72, 0.03> } Fence(<-1.2, 1.16, 0.03>, <-0.3, 1.16, 0.03>, 0.24)
  Fence(<-1.2, 0.4, 0.03>, <-1.2, 1.16, 0.03>, 0.24)
  object { Conifer(0.8, PineGreen) translate <-1.08, -0.1, 0.03> }
  object { Bush(0.18, OakGreen) translate <1.08, -0.9, 0.03> }
  object { Ladder(<0.52, 0.30, 0.03>, <0.43, 0.30, 0.9>, 0.14) }
}
