// make: size=512x512
#include "kit.inc"
#declare Plaster = Worn(<0.90, 0.80, 0.66>, 0.06)
BuildingFrame()
#declare Top = TopHeight(-0.38, -0.38);
#declare Plum = TileFamily(<0.44, 0.20, 0.30>, 1.3);
#declare Guests = array[4] { <0.16, 0.34, 0.74>, <0.22, 0.58, 0.30>, <0.80, 0.47, 0.15>, <0.72, 0.18, 0.15> };
union {
  Plot(1.38, Turf) Rim(1.38, 30) Flags(<-0.72, 0.4, 0.03>, <0.0, 1.24, 0.03>, 0.19)
  Flags(<-1.24, 0.95, 0.03>, <1.24, 1.24, 0.03>, 0.19)
  // a manor with a tower over its door
  StoneBox(<-1.05, -1.05, 0.03>, <0.95, 0.22, 0.5>)
  object { Block(<-1.08, -1.08, 0.5>, <0.98, 0.25, 1.06>, 0.02, 0) texture { Plaster } }
  object { Block(<-1.12, -1.12, 0.49>, <1.02, 0.29, 0.56>, 0.02, 0) texture { Stones[1] } }
  object { Block(<-1.12, -1.12, 1.02>, <1.02, 0.29, 1.09>, 0.02, 0) texture { Stones[1] } }
  #for (I, 0, 1)
    object { ArchWindow(0.08, 0.22) OnLeft(<0.24 + I*0.42, 0.25, 0.62>) }
    object { ArchWindow(0.08, 0.22) OnRight(<0.98, -0.12 - I*0.55, 0.62>) }
  #end
  object { ArchWindow(0.08, 0.22) OnLeft(<-0.9, 0.25, 0.62>) }
  Cover(ClayTile, Plum, 0.14, 0.125)
  HipRoof(<-1.18, -1.18, 0>, <1.1, 0.37, 0>, 1.06, 0.66, 0.72, 0.02)
  StoneBox(<-0.68, -0.1, 0.03>, <-0.06, 0.48, 0.62>)
  object { Block(<-0.70, -0.2, 0.62>, <-0.04, 0.5, 1.72>, 0.02, 0) texture { Plaster } }
  object { Block(<-0.75, -0.2, 1.68>, <0.01, 0.55, 1.75>, 0.02, 0) texture { Stones[1] } }
  object { Block(<-0.74, -0.2, 0.60>, <0.0, 0.54, 0.66>, 0.02, 0) texture { Stones[1] } }
  #for (I, 0, 3)
    Stone(<0.11, 0.1, 0.17>, <-0.05, 0.47, 0.78 + I*0.27>, 0) Stone(<0.1, 0.1, 0.17>, <-0.67, 0.47, 0.78 + I*0.27>, 0)
  #end
  object { Door(0.32, 0.5) OnLeft(<-0.37, 0.49, 0.05>) } object { ArchWindow(0.09, 0.24) OnLeft(<-0.37, 0.50, 1.26>) }
  object { ArchWindow(0.07, 0.18) OnRight(<-0.04, 0.18, 1.32>) }
  // a balcony
  object { Block(<-0.64, 0.5, 1.06>, <-0.10, 0.68, 1.11>, 0.015, 0) texture { Stones[0] } }
  #for (I, 0, 6)
    cylinder { <-0.62 + I*0.083, 0.66, 1.11>, <-0.62 + I*0.083, 0.66, 1.22>, 0.016 texture { Stones[1] } }
  #end
  Beam(<-0.65, 0.66, 1.23>, <-0.09, 0.66, 1.23>, 0.04, 0.03)
  HipRoof(<-0.84, -0.28, 0>, <0.10, 0.64, 0>, 1.72, TopHeight(-0.37, 0.18) - 1.84, 0.46, 0)
  sphere { <-0.37, 0.18, TopHeight(-0.37, 0.18) - 0.07>, 0.06 texture { Gold } }
  // the banners of four peoples
  #for (I, 0, 3)
    object {
      Banner(1.0, Guests[I]) translate (I < 2 ? <-1.15 + I*0.28, 0.72, 0.03> : <0.28 + (I - 2)*0.42, 0.72, 0.03>)
    }
  #end
  // a fountain, hedges
  union {
    Drum(0.26, 0.26, 0.0, 0.17) cylinder { 0, z*0.165, 0.20 Plain(<0.36, 0.60, 0.74>) }
    cylinder { 0, z*0.34, 0.04 texture { Stones[1] } }
    sphere { 0, 0.11 scale <1, 1, 0.4> translate z*0.35 texture { Stones[1] } } translate <0.92, 1.02, 0.03>
  }
  #for (I, 0, 4) Puff(<1.14, -1.05 + I*0.24, 0.14>, 0.13, OakGreen) #end
  #for (I, 0, 2) Puff(<0.30 + I*0.22, 0.42, 0.12>, 0.11, OakGreen) #end
  Flowers(<-1.2, 0.4, 0.04>, <-0.75, 0.6, 0.04>, 18, <0.90, 0.38, 0.42>)
}
