// make: size=512x512
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-0.72, -0.72);
#declare Pine = TileFamily(<0.28, 0.46, 0.30>, 1.3);
#declare Bow = union {
  #for (I, 0, 9)
    #local A = radians(-62 + I*12.4); #local B = radians(-62 + (I + 1)*12.4);
    cylinder { <cos(A) - 0.47, 0, sin(A)>, <cos(B) - 0.47, 0, sin(B)>, 0.035 texture { Pick(Planks) } }
  #end
  cylinder { <0, 0, -0.88>, <0, 0, 0.88>, 0.008 texture { Straw } }
  cylinder { <-0.3, 0.02, 0>, <0.66, 0.02, 0>, 0.018 texture { Pick(Timbers) } }
  cone { <0.62, 0.02, 0>, 0.05, <0.78, 0.02, 0>, 0 texture { Steel } } };
union {
  Plot(1.38, Turf) Rim(1.38, 50) Tufts(<-1.2, 0.2, 0.03>, <1.2, 1.2, 0.03>, 60, 0.07)
  // the archers' tower
  StoneBox(<-1.1, -1.1, 0.03>, <-0.35, -0.35, 0.95>)
  TimberStorey(<-1.2, -1.2, 0.95>, <-0.25, -0.25, 1.42>, 2, 2)
  #for (I, 0, 1)
    union {
      object { Window(0.17, 0.22) } #if (I) OnRight(<-0.25, -0.72, 1.08>) #else OnLeft(<-0.72, -0.25, 1.08>) #end
    }
  #end
  Cover(SlateTile, Pine, 0.14, 0.125)
  HipRoof(<-1.34, -1.34, 0>, <-0.1, -0.1, 0>, 1.36, Top - 1.46, 0.62, 0)
  sphere { <-0.72, -0.72, Top - 0.07>, 0.06 texture { Gold } }
  // the shooting hall: a long open roof
  #for (I, 0, 2) Beam(<-0.25 + I*0.66, -0.30, 0.03>, <-0.25 + I*0.66, -0.30, 0.72>, 0.09, 0.09) #end
  StoneBox(<-0.35, -1.12, 0.03>, <1.1, -0.95, 0.8>) Beam(<-0.3, -0.30, 0.70>, <1.16, -0.30, 0.70>, 0.09, 0.09)
  Beam(<1.08, -1.05, 0.70>, <1.08, -0.3, 0.70>, 0.09, 0.09)
  GableRoof(<-0.36, -1.22, 0>, <1.22, -0.12, 0>, 0.70, 0.66, 0.03)
  #for (I, 0, 6)
    Bar(<1.1, -1.08 + I*0.135, 0.72>, <1.1, -1.08 + I*0.135, 0.78 + 0.50*(0.95 - abs(I - 3)*0.29)>, 0.13, 0.04, Planks)
  #end
  object { Bow scale 0.27 rotate y*-90 rotate x*0 OnRight(<1.15, -0.67, 0.98>) }
  object { Rack(0.5, 4) translate <0.35, -0.6, 0.03> } object { Barrel(0.24) translate <0.78, -0.5, 0.03> }
  #for (I, 0, 6)
    cylinder {
      <0.78 + Roll(-0.06, 0.06), -0.5 + Roll(-0.06, 0.06), 0.2>, <0.78 + Roll(-0.1, 0.1), -0.5 + Roll(-0.1, 0.1), 0.44>,
          0.01
      Plain(<0.93, 0.90, 0.82>)
    }
  #end
  // targets
  object { Target(0.31) rotate z*0 translate <-0.82, 0.46, 0.03> }
  object { Target(0.31) rotate z*-8 translate <0.02, 0.56, 0.03> }
  object { Target(0.31) rotate z*-20 translate <0.82, 0.46, 0.03> }
  object { Bale(0.24) translate <-0.42, 1.08, 0.03> } object { Bale(0.24) rotate z*12 translate <-0.08, 1.10, 0.03> }
  object { Bale(0.22) rotate z*-6 translate <-0.26, 1.08, 0.2> }
  object { Banner(0.9, RaceColour) translate <1.14, 0.05, 0.03> } object { Dummy(0.5) translate <0.82, 1.06, 0.03> }
  object { Bush(0.17, OakGreen) translate <-1.12, 0.98, 0.03> }
}
