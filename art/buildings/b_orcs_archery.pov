// make: size=512x416
// Here one learns to throw axes; the greatest of them stands in a stump, as high as a tree.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
// A slice of a trunk on three legs, with rings of paint and axes in it; it faces +y.
#macro Slice(R, Count)
  union {
    union {
      cylinder { y*-0.12, 0, R*1.02 texture { Bark } } cylinder { 0, y*0.006, R*0.95 Plain(<0.90, 0.72, 0.46>) }
      #local Rings = array[3] { WarRed, BonePaint, WarRed };
      #for (I, 0, 2) cylinder { 0, y*(0.012 + I*0.006), R*(0.74 - I*0.25) Plain(Rings[I]) } #end
      #for (I, 1, Count)
        object {
          Axe(0.50) scale <1, 2.4, 1> translate z*-0.42 rotate y*(96 + Roll(-24, 24)) rotate z*-68
          translate <Roll(-0.5, 0.5)*R, 0.03, Roll(-0.45, 0.5)*R>
        }
      #end
      rotate x*8 translate z*(R + 0.22)
    }
    Beam(<-R*0.8, 0.03, 0>, <-R*0.3, -0.16, R*2>, 0.06, 0.06) Beam(<R*0.8, 0.03, 0>, <R*0.3, -0.16, R*2>, 0.06, 0.06)
    Beam(<0, -0.5, 0>, <0, -0.14, R*1.7>, 0.06, 0.06)
  }
#end
union {
  Camp(1.38, Trodden)
  // the great axe
  #declare Q = <0.90, -0.90, 0>; #declare High = TopHeight(Q.x, Q.y) - 0.02;
  union {
    cone { z*-0.02, 0.36, z*0.32, 0.28 texture { Bark } } cylinder { z*0.31, z*0.325, 0.265 Plain(<0.90, 0.72, 0.46>) }
    #for (I, 0, 4)
      sphere { 0, 1 scale <0.16, 0.08, 0.08> translate vrotate(<0.29, 0, 0.03>, z*I*72) texture { Bark } }
    #end
    translate Q
  }
  union {
    cylinder { z*0.62, z*High, 0.062 texture { Pick(Planks) } }
    #for (I, 0, 5) torus { 0.062, 0.022 rotate x*90 translate z*(High - 0.12 - I*0.055) texture { Leather } } #end
    sphere { z*(High - 0.06), 0.078 texture { Ivory } }
    difference {
      cylinder { y*-0.05, y*0.05, 0.60 } #for (S, -1, 1, 2) cylinder { -y, y, 0.42 translate z*S*0.60 } #end
      texture { Steel } translate z*0.70
    }
    object { Block(<-0.13, -0.10, 0.52>, <0.13, 0.10, 0.86>, 0.03, 0) texture { Iron } }
    object { OrcSign(0.13, WarRed) translate <0, 0.11, 0.70> }
    union { Feathers(4, 0.34, 150, 210) translate <0, 0.09, High - 0.42> }
    rotate z*-45 translate Q
  }
  // what one throws at
  object { Slice(0.36, 2) rotate z*-8 translate <-0.86, -0.62, 0.03> }
  object { Slice(0.36, 3) rotate z*4 translate <-0.02, -0.70, 0.03> }
  object { Slice(0.27, 1) rotate z*14 translate <-1.02, 0.12, 0.03> }
  // an awning for those who wait, with axes under it
  #declare L = array[4][3];
  #for (I, 0, 3)
    #local X = 0.18 + I*0.34; #local L[I][0] = <X, 1.14, 0.50 + 0.05*mod(I, 2)>; #local L[I][1] = <X, 0.8, 0.60>;
    #local L[I][2] = <X, 0.44, 0.86>;
    cylinder { <X, 1.16, 0>, <X, 1.14, 0.62 + 0.08*mod(I, 2)>, 0.03 texture { Pick(Timbers) } }
    cylinder { <X, 0.42, 0>, <X, 0.44, 1.04 - 0.1*mod(I, 2)>, 0.03 texture { Pick(Timbers) } }
  #end
  Sewn(L, 4, 2, <0.7, 0.8, -4>, 0.05, OchreHides)
  #for (I, 0, 3) object { Axe(0.50) scale <1, 2, 1> rotate y*Roll(-14, 14) translate <0.26 + I*0.27, 1.22, 0.0> } #end
  object { OrcArcher() scale 0.34 rotate z*-125 translate <-0.50, 0.92, 0.03> }
  object { WarDrum(0.34, Turquoise) translate <-0.02, 0.52, 0.03> }
  Palisade(<-1.26, -1.22, 0.03>, <0.42, -1.26, 0.03>, 0.40, 0.055)
  object { WarBanner(1.1, WarRed) translate <-1.16, 1.02, 0.03> }
}
