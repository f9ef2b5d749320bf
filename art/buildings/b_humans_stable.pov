// make: size=512x512
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-1.22, -0.62) - 0.08;
union {
  Plot(1.38, Earth) Rim(1.38, 44)
  // a long house with open boxes, hay under its roof
  StoneBox(<-1.1, -1.15, 0.03>, <0.98, -0.2, 0.28>)
  box { <-1.05, -1.1, 0.1>, <0.92, -0.35, 1.1> texture { Dark } }
  #for (I, 0, 12) Bar(<0.97, -1.1 + I*0.075, 0.26>, <0.97, -1.1 + I*0.075, 1.08>, 0.07, 0.05, Planks) #end
  #for (I, 0, 3) Beam(<-1.06 + I*0.67, -0.18, 0.03>, <-1.06 + I*0.67, -0.18, 1.1>, 0.11, 0.11) #end
  #for (I, 0, 2) #local X = -0.725 + I*0.67;
    #for (K, 0, 4) Bar(<X - 0.24 + K*0.12, -0.14, 0.05>, <X - 0.24 + K*0.12, -0.14, 0.50>, 0.11, 0.04, Planks) #end
    Beam(<X - 0.3, -0.11, 0.47>, <X + 0.3, -0.11, 0.47>, 0.05, 0.07)
    Beam(<X - 0.27, -0.11, 0.1>, <X + 0.27, -0.11, 0.42>, 0.04, 0.05) #end
  object { Horse(0.62, <0.45, 0.26, 0.14>, <0.16, 0.10, 0.07>) rotate z*82 translate <-0.74, -0.42, 0.03> }
  object { Horse(0.62, <0.86, 0.82, 0.74>, <0.55, 0.48, 0.40>) rotate z*98 translate <0.62, -0.42, 0.03> }
  Beam(<-1.15, -0.18, 1.07>, <1.04, -0.18, 1.07>, 0.1, 0.1) Beam(<0.98, -1.15, 1.07>, <0.98, -0.15, 1.07>, 0.1, 0.1)
  Cover(ClayTile, TileFamily(<0.50, 0.38, 0.20>, 1.5), 0.14, 0.14)
  GableRoof(<-1.22, -1.24, 0>, <1.12, 0.0, 0>, 1.06, Top - 1.06, 0.05)
  #for (I, 0, 7)
    Bar(<0.99, -1.1 + I*0.14, 1.1>, <0.99, -1.1 + I*0.14, 1.14 + (Top - 1.18)*(0.93 - abs(I - 3.5)*0.25)>, 0.13, 0.04,
        Planks)
  #end
  box { <0.96, -0.78, 1.2>, <1.025, -0.46, 1.52> texture { Dark } }
  #for (I, 0, 3)
    object { Bale(0.17) rotate z*Roll(70, 110) translate <1.0, -0.70 + mod(I, 2)*0.17, 1.2 + floor(I/2)*0.12> }
  #end
  torus { 0.13, 0.03 rotate z*90 translate <1.04, -0.62, 1.76> texture { Gold } }
  // the paddock
  Fence(<-1.18, 0.38, 0.03>, <-1.18, 1.2, 0.03>, 0.27) Fence(<-1.18, 1.2, 0.03>, <0.48, 1.2, 0.03>, 0.27)
  Fence(<0.48, 0.38, 0.03>, <0.48, 1.2, 0.03>, 0.27)
  object { Horse(0.66, <0.62, 0.36, 0.18>, <0.90, 0.78, 0.55>) rotate z*12 translate <-0.45, 0.72, 0.03> }
  Tufts(<-1.1, 0.45, 0.03>, <0.4, 1.12, 0.03>, 40, 0.08)
  object { Bale(0.28) translate <0.9, 0.32, 0.03> } object { Bale(0.28) rotate z*80 translate <1.12, 0.62, 0.03> }
  object { Bale(0.26) rotate z*20 translate <0.95, 0.42, 0.24> }
  // trough, wheel
  object { Block(<0.68, 0.88, 0.03>, <1.14, 1.08, 0.19>, 0.02, 0.01) texture { Pick(Planks) } }
  box { <0.72, 0.92, 0.18>, <1.10, 1.04, 0.194> Plain(<0.32, 0.52, 0.66>) }
  object { Wheel(0.18) rotate z*-90 rotate y*-14 translate <1.05, -0.42, 0.2> }
}
