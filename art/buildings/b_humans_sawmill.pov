// make: size=512x448
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-1.2, -0.62) - 0.08;
#declare Saw = union {
  #local N = 22;
  prism {
    linear_spline -0.015, 0.015, 2*N + 1,
    #for (I, 0, N - 1) <cos(2*pi*I/N), sin(2*pi*I/N)>, <cos(2*pi*(I + 0.75)/N)*0.84, sin(2*pi*(I + 0.75)/N)*0.84>, #end
    <1, 0>
  }
  cylinder { y*-0.05, y*0.05, 0.14 texture { Gold } }
  texture { Steel } };
union {
  Plot(1.38, Earth) Rim(1.38, 34)
  // an open shed on strong posts
  StoneBox(<-1.08, -1.12, 0.03>, <0.95, -0.85, 0.75>)
  #for (I, 0, 3)
    Beam(<-1.05 + I*0.66, -0.12, 0.03>, <-1.05 + I*0.66, -0.12, 1.0>, 0.11, 0.11)
    Stone(<0.2, 0.2, 0.1>, <-1.05 + I*0.66, -0.12, 0.06>, 0)
    #for (S, -1, 1, 2) Beam(<-1.05 + I*0.66, -0.12, 0.72>, <-1.05 + I*0.66 + S*0.2, -0.12, 0.94>, 0.06, 0.06) #end #end
  Beam(<-1.15, -0.12, 0.96>, <1.02, -0.12, 0.96>, 0.1, 0.1) Beam(<0.93, -1.12, 0.96>, <0.93, -0.12, 0.96>, 0.1, 0.1)
  Beam(<0.93, -1.05, 0.6>, <0.93, -1.05, 1.0>, 0.1, 0.1)
  Cover(SlateTile, WoodTiles, 0.14, 0.14)
  GableRoof(<-1.2, -1.26, 0>, <1.08, 0.04, 0>, 0.95, Top - 0.95, 0.05)
  #for (I, 0, 6)
    Bar(<0.97, -1.08 + I*0.155, 1.0>, <0.97, -1.08 + I*0.155, 1.05 + (Top - 1.1)*(0.95 - abs(I - 3)*0.30)>, 0.14, 0.04,
        Planks)
  #end
  ChimneyAt(0.40, 0.18, -0.34, 1.0, 0.2)
  // the saw cuts a trunk on its carriage, out in the yard
  #for (S, -1, 1, 2) Beam(<-0.75, 0.35 + S*0.13, 0.16>, <0.98, 0.35 + S*0.13, 0.16>, 0.06, 0.07) #end
  #for (I, 0, 4) Beam(<-0.68 + I*0.40, 0.18, 0.07>, <-0.68 + I*0.40, 0.52, 0.07>, 0.08, 0.08) #end
  Log(<-0.62, 0.32, 0.31>, <0.35, 0.32, 0.31>, 0.125)
  object { Saw scale 0.36 translate <0.52, 0.37, 0.42> } Beam(<0.52, 0.30, 0.42>, <0.52, -0.1, 0.42>, 0.05, 0.05)
  // trunks and boards
  object { LogPile(0.72, 0.085, 3) rotate z*0 translate <-0.72, 0.93, 0.03> }
  #for (J, 0, 4)
    #for (I, 0, 2)
      Bar(<0.12 + Roll(-0.02, 0.02), 0.80 + I*0.125, 0.07 + J*0.05>,
          <0.95 + Roll(-0.02, 0.02), 0.80 + I*0.125, 0.07 + J*0.05>, 0.115, 0.04, Planks)
    #end
  #end
  #for (I, 0, 1) Beam(<0.28 + I*0.5, 0.72, 0.04>, <0.28 + I*0.5, 1.12, 0.04>, 0.05, 0.05) #end
  object { Barrel(0.22) translate <-0.6, -0.35, 0.03> } object { Crate(0.22) translate <0.1, -0.4, 0.03> }
  // chopping block with its axe
  Log(<1.12, 0.0, 0.03>, <1.12, 0.0, 0.22>, 0.1) Bar(<1.12, 0.04, 0.24>, <1.16, 0.20, 0.48>, 0.025, 0.03, Planks)
  object { Block(<-0.06, -0.015, -0.04>, <0.06, 0.015, 0.04>, 0.01, 0) texture { Steel } translate <1.12, 0.04, 0.25> }
  #for (I, 0, 40)
    object {
      Block(<-0.03, -0.015, 0>, <0.03, 0.015, 0.008>, 0.003, 0.004) texture { Straw } rotate z*Roll(0, 180)
      translate <Roll(-0.2, 1.1), Roll(0.2, 0.68), 0.036>
    }
  #end
}
