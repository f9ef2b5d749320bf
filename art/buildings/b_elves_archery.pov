// make: size=512x544
// A glade for archers: targets swing from a bough between two slender trees
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare LeftFoot = <-1.02, 0.34, 0>; #declare RightFoot = <0.42, -1.02, 0>;
#declare LeftTop = At(0.22, 0.18, -0.7); #declare RightTop = At(0.83, 0.28, -0.7);
#declare LeftPath = array[4] { LeftFoot, <-1.08, 0.30, 0.7>, <-0.94, 0.20, 1.4>, LeftTop };
#declare LeftWidths = array[4] { 0.22, 0.16, 0.13, 0.08 };
#declare RightPath = array[4] { RightFoot, <0.50, -1.02, 0.6>, <0.38, -0.94, 1.2>, RightTop };
#declare RightWidths = array[4] { 0.20, 0.15, 0.12, 0.07 };
#declare LeftTree = Grow(LeftPath, LeftWidths, 6, 0.14)
#declare SwingPath = array[4] {
  <-0.96, 0.22, 1.36>, <-0.55, -0.18, 1.60>, <-0.02, -0.62, 1.52>, <0.40, -0.96, 1.22>
};
#declare SwingWidths = array[4] { 0.10, 0.075, 0.065, 0.08 };
#declare Swing = Grow(SwingPath, SwingWidths, 5, 0)
// A round target on two ropes, its middle at P
#macro Hanging(P, R)
  #local Rings = array[4] { <0.96, 0.94, 0.86>, <0.20, 0.56, 0.32>, <0.96, 0.94, 0.86>, <0.96, 0.70, 0.20> };
  union {
    cylinder { y*-0.07, 0, R*1.05 texture { Straw } } torus { R*1.03, R*0.07 texture { Bent } }
    #for (I, 0, 3) cylinder { 0, y*0.008*(I + 1), R*(1 - I*0.26) Plain(Rings[I]) } #end
    #for (I, 0, 2)
      #local Q = <Roll(-0.45, 0.45)*R, 0, Roll(-0.45, 0.45)*R>;
      cylinder { Q, Q + <0.03, 0.24, 0.04>, 0.011 texture { DarkBent } }
      cone { Q + <0.02, 0.16, 0.03>, 0.012, Q + <0.03, 0.25, 0.04>, 0.034 Plain(<0.30, 0.66, 0.38>) }
    #end
    rotate z*Roll(-12, 12) ToViewer(P)
  }
  #for (K, -1, 1, 2)
    #local Q = P + vrotate(<K*R*0.7, 0, R*0.72>, z*-45);
    #local Hit = trace(Swing, <P.x*0.6 + Q.x*0.4, P.y*0.6 + Q.y*0.4, P.z>, z);
    #if (Hit.z > P.z) cylinder { Q, Hit, 0.011 texture { Straw } } #end
  #end
#end
union {
  Plot(1.38, Turf) Rim(1.38, 50) Tufts(<-1.2, -1.0, 0.03>, <1.2, 1.2, 0.03>, 90, 0.08)
  union {
    object { LeftTree } Grow(RightPath, RightWidths, 6, 0.14) object { Swing } Roots(LeftFoot, 0.20, 0.35, 0, 130, 4)
    Roots(RightFoot, 0.20, 0.35, -50, 90, 4) texture { PaleBark }
  }
  union {
    Bough(<-1.0, 0.24, 1.25>, <-1.15, 0.4, 1.5>, At(0.10, 0.36, -0.4), 0.07, 0.03)
    Bough(<-0.95, 0.18, 1.55>, <-0.7, 0.0, 1.9>, At(0.37, 0.215, -0.9), 0.07, 0.03)
    texture { PaleBark }
  }
  Foliage(<0.64, 0.66, 0.20>, <0.98, 0.74, 0.30>)
  Crown(0.23, 0.134, -0.7, 1.35, 0.48, 6) Crown(0.40, 0.195, -1.0, 0.66, 0.26, 4)
  Crown(0.11, 0.345, -0.4, 0.55, 0.24, 4) Crown(0.82, 0.26, -0.8, 1.05, 0.42, 5)
  Hanging(<-0.60, -0.12, 0.98>, 0.27) Hanging(<-0.18, -0.46, 0.80>, 0.30) Hanging(<0.20, -0.84, 0.92>, 0.24)
  // a shooting stand on a root, an archer on it
  union {
    object { Deck(0.40, 0) translate z*0.30 }
    #for (I, 0, 5) Limb(vrotate(<0.34, 0, 0>, z*I*60), 0.045, vrotate(<0.32, 0, 0.28>, z*I*60), 0.04) #end
    object { ElfArcher() scale 0.40 rotate z*-128 translate z*0.32 } texture { Bent } translate <0.62, 0.62, 0.03>
  }
  // bundles of arrows, bows on a rack
  #for (K, 0, 2)
    union {
      cone { 0, 0.09, z*0.30, 0.12 texture { Leather } }
      #for (I, 0, 8)
        cylinder { z*0.2, vrotate(<0.07, 0, 0.50>, z*I*40), 0.010 texture { Bent } }
        cone {
          vrotate(<0.066, 0, 0.43>, z*I*40), 0.012, vrotate(<0.075, 0, 0.54>, z*I*40), 0.030 Plain(<0.94, 0.93, 0.86>)
        }
      #end
      translate <-0.30 + K*0.24, 0.98 + 0.06*mod(K, 2), 0.03>
    }
  #end
  union {
    Limb(<-0.34, 0, 0>, 0.03, <-0.34, 0, 0.52>, 0.025) Limb(<0.34, 0, 0>, 0.03, <0.34, 0, 0.52>, 0.025)
    Limb(<-0.38, 0, 0.50>, 0.025, <0.38, 0, 0.50>, 0.025)
    #for (K, 0, 2)
      union {
        #for (S, -1, 1, 2)
          Limb(0*x, 0.028, <0.08, 0, S*0.17>, 0.022) Limb(<0.08, 0, S*0.17>, 0.022, <-0.04, 0, S*0.36>, 0.010)
        #end
        cylinder { <-0.04, 0, -0.36>, <-0.04, 0, 0.36>, 0.006 Plain(<0.97, 0.95, 0.88>) } texture { Gold } rotate x*8
        translate <-0.22 + K*0.21, 0.08, 0.38>
      }
    #end
    texture { Bent } translate <-0.80, 0.86, 0.03>
  }
  OnBark(LeftTree, LeafShield(0.17), 0.2, <-1.06, 0.31, 0.62>, 48)
  object { Standard(0.95) ToViewer(<1.04, -0.20, 0.03>) }
  object { Drop(<-0.40, -0.28, 1.52>, 0.12, 0.05, Candle) }
  object { Bush(0.14, GrassGreen) translate <1.08, -0.80, 0.03> }
  Flowers(<-1.2, -0.8, 0.03>, <0.2, 0.4, 0.03>, 26, <0.96, 0.95, 0.90>)
}
