// make: size=512x512
// A joiner's shop: bench, boards and a half-carved harp under the great leaves of a birch
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Crest = At(0.27, 0.19, -1.4);
#declare Path = array[4] { <-0.72, -0.42, 0>, <-0.66, -0.36, 0.5>, <-1.05, -0.25, 1.05>, Crest };
#declare Widths = array[4] { 0.30, 0.23, 0.18, 0.12 };
#declare Birch = Grow(Path, Widths, 6, 0.20)
#declare Copper = <0.80, 0.50, 0.20>;
// A harp: a bent neck, a straight pillar and strings between
#macro Harp(S)
  union {
    Limb(<-0.42, 0, 0.05>, 0.07, <-0.30, 0, 1.0>, 0.05) Limb(<-0.42, 0, 0.05>, 0.08, <0.42, 0, 0.78>, 0.10)
    Limb(<-0.30, 0, 1.0>, 0.06, <0.0, 0, 0.84>, 0.055) Limb(<0.0, 0, 0.84>, 0.055, <0.26, 0, 0.98>, 0.06)
    Limb(<0.26, 0, 0.98>, 0.06, <0.42, 0, 0.78>, 0.08) sphere { <-0.30, 0, 1.04>, 0.085 }
    #for (I, 0, 5)
      cylinder { <-0.24 + I*0.1, 0, 0.20 + I*0.09>, <-0.20 + I*0.1, 0, 0.92>, 0.012 Plain(<1, 0.97, 0.85>) }
    #end
    texture { Gold } scale S
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 40)
  object { Birch texture { PaleBark } }
  union { Roots(<-0.72, -0.42, 0.02>, 0.30, 0.42, -30, 130, 5) texture { PaleBark } }
  union {
    Bough(<-1.04, -0.28, 1.0>, <-1.1, 0.0, 1.2>, At(0.12, 0.36, -0.8), 0.10, 0.03)
    Bough(<-0.72, -0.36, 0.60>, <-0.2, -0.7, 1.0>, <0.55, -0.62, 1.18>, 0.13, 0.07)
    // two stems that came up on their own carry the roof's other end
    Bough(<1.14, -0.95, 0>, <1.25, -0.8, 0.7>, <0.60, -0.65, 1.17>, 0.10, 0.06)
    Bough(<1.12, 0.10, 0>, <1.25, 0.15, 0.6>, <0.75, -0.20, 0.98>, 0.08, 0.05)
    Bough(<-0.12, 0.22, 0>, <-0.10, 0.30, 0.6>, <0.20, -0.20, 1.02>, 0.08, 0.05)
    texture { PaleBark }
  }
  Foliage(<0.46, 0.60, 0.30>, <0.96, 0.82, 0.40>)
  SmokeBough(<-0.85, -0.36, 0.85>, 0.40, 0.18, -1.2, 0.065)
  Crown(0.25, 0.151, -1.5, 1.45, 0.56, 6) Crown(0.13, 0.35, -0.8, 0.75, 0.30, 4)
  DoorInBark(Birch, 0.28, 0.5, <-0.70, -0.40, 0.03>, 50)
  // the roof
  #for (I, 0, 6)
    object {
      RoofLeaf(1.06 - 0.05*mod(I, 2), 0.62, 0.20, Copper*Roll(0.85, 1.12)) rotate y*14 rotate z*(-70 + I*34)
      translate <0.42, -0.56, 1.27 + 0.015*mod(I*3, 4)>
    }
  #end
  sphere { <0.42, -0.56, 1.36>, 0.06 texture { Gold } }
  // bench, harp, boards, a log with the long saw in it
  object { Block(<0.20, -0.45, 0.36>, <0.98, -0.12, 0.43>, 0.02, 0.005) texture { Planks[1] } }
  #for (I, 0, 3)
    Beam(<0.28 + 0.62*mod(I, 2), -0.38 + 0.2*floor(I/2), 0.03>, <0.28 + 0.62*mod(I, 2), -0.38 + 0.2*floor(I/2), 0.37>,
        0.06, 0.06)
  #end
  object { Harp(0.62) rotate z*-14 translate <0.60, 0.42, 0.04> }
  #for (J, 0, 4)
    #for (I, 0, 2)
      Bar(<-0.30 + Roll(-0.03, 0.03), 0.84 + I*0.13, 0.07 + J*0.05>,
          <0.62 + Roll(-0.03, 0.03), 0.84 + I*0.13, 0.07 + J*0.05>, 0.12, 0.04, Planks)
    #end
  #end
  Log(<-1.14, 0.28, 0.30>, <-0.34, 0.52, 0.30>, 0.12)
  #for (I, 0, 1)
    #for (S, -1, 1, 2)
      Beam(<-0.98 + I*0.46, 0.33 + I*0.14 + S*0.16, 0.03>, <-0.98 + I*0.46, 0.33 + I*0.14 - S*0.10, 0.34>, 0.05, 0.05)
    #end
  #end
  union {
    #for (I, 0, 15)
      triangle { <-0.48 + I*0.06, 0, 0>, <-0.42 + I*0.06, 0, 0>, <-0.45 + I*0.06, 0, -0.06> }
    #end
    box { <-0.48, -0.008, 0>, <0.48, 0.008, 0.10> }
    #for (S, -1, 1, 2) cylinder { <S*0.50, 0, -0.03>, <S*0.50, 0, 0.20>, 0.03 texture { Planks[2] } } #end
    texture { Steel } rotate z*104 translate <-0.74, 0.42, 0.38>
  }
  #for (I, 0, 30)
    torus {
      0.026, 0.009 rotate <Roll(0, 90), Roll(0, 90), 0> translate <Roll(0.1, 1.2), Roll(0.0, 0.7), 0.05>
      Plain(<0.95, 0.82, 0.58>)
    }
  #end
  object { Drop(<0.98, 0.20, 0.92>, 0.16, 0.05, Candle) }
}
