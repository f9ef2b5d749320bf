// make: size=512x496
// The hedge: thorny boughs plaited into a wall, a gate of leaves, a nest for the watch
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare PostTop = At(0.70, 0.335, -0.8); #declare PostFoot = <0.32, -0.92, 0>;
#declare PostPath = array[4] { PostFoot, <0.40, -0.96, 0.5>, <0.28, -0.86, 1.0>, PostTop };
#declare PostWidths = array[4] { 0.26, 0.19, 0.15, 0.10 };
#declare Post = Grow(PostPath, PostWidths, 6, 0.16)
// A piece of hedge from A to B with plaited boughs before it
#macro Thicket(A, B, High)
  #local L = vlength(B - A); #local N = ceil(L/0.17); #local D = (B - A)/N; #local Front = vnormalize(vcross(D, z));
  #local Front = Front*(Front.x + Front.y > 0 ? 1 : -1);
  #for (I, 0, N)
    #for (K, 0, floor(High/0.2))
      #local P = A + D*I + z*(0.14 + K*0.2) + Front*Roll(-0.05, 0.08);
      #if (K > High/0.2 - 1.4)
        Puff(P, Roll(0.17, 0.23), SunLeaves)
        #else
        #if (K = 0) Puff(P, Roll(0.16, 0.2), ShadeLeaves) #else Puff(P, Roll(0.16, 0.21), MidLeaves) #end
      #end
      #if (mod(I + K*2, 3) = 0) object { Flecks scale 0.23 translate P texture { Blooms } } #end
    #end
  #end
  #for (K, 0, 3)
    #local Way = array[6]; #local Thick = array[6];
    #for (I, 0, 5)
      #local Way[I] = A + (B - A)*I/5 + Front*(0.20 + 0.05*mod(I + K, 2)) +
          z*(High*(0.50 + 0.36*sin(I*1.55 + K*1.6)));
      #local Thick[I] = 0.052;
    #end
    object { Grow(Way, Thick, 3, 0) texture { OldBark } }
    #for (I, 0, 5)
      cone { Way[min(5, I)], 0.03, Way[min(5, I)] + Front*0.14 + z*(mod(I, 2)*0.12 - 0.02), 0.002 texture { Horn } }
    #end
  #end
#end
union {
  Plot(1.38, Turf) Rim(1.38, 60) Tufts(<-1.2, 0.2, 0.03>, <1.2, 1.2, 0.03>, 70, 0.09)
  Foliage(<0.26, 0.50, 0.20>, <0.96, 0.42, 0.46>)
  Thicket(<-1.12, 0.42, 0>, <-0.62, -0.02, 0>, 0.86) Thicket(<0.02, -0.62, 0>, <0.98, -1.12, 0>, 0.86)
  // the gate
  union {
    Bough(<-0.46, 0, 0>, <-0.56, 0, 0.8>, <0.04, 0, 1.22>, 0.15, 0.06)
    Bough(<0.46, 0, 0>, <0.56, 0, 0.8>, <-0.04, 0, 1.22>, 0.15, 0.06)
    Bough(<-0.50, -0.04, 0.55>, <-0.62, 0, 0.9>, <-0.60, 0, 1.22>, 0.09, 0.03)
    Bough(<0.50, -0.04, 0.55>, <0.62, 0, 0.9>, <0.60, 0, 1.22>, 0.09, 0.03)
    object { LeafDoor(0.62, 0.98) translate -y*0.02 } object { LeafShield(0.17) translate <0, 0.10, 1.17> }
    texture { PaleBark } ToViewer(<-0.26, -0.26, 0.03>)
  }
  // the watch's nest
  object { Post texture { OldBark } }
  object {
    Bough(PostTop - z*0.25, PostTop + <-0.1, 0.1, 0>, PostTop + <0.05, -0.05, 0.85>, 0.07, 0.04) texture { OldBark }
  }
  object { Deck(0.40, 0.22) translate PostTop }
  object { ElfArcher() scale 0.34 rotate z*30 translate PostTop + <0.12, 0.02, 0.02> }
  Foliage(<0.44, 0.62, 0.22>, <0.98, 0.60, 0.56>)
  Crown(0.715, 0.112, -0.9, 1.0, 0.34, 5) Cloud(<-0.72, 0.14, 1.32>, <0.30, 0.30, 0.18>)
  object { LeafBanner(0.30, 0.62) ToViewer(PostTop + <0.29, 0.29, -0.03>) }
  SteppingStones(<-0.05, -0.05, 0>, <1.15, 1.15, 0>, 0.19)
  object { Standard(0.95) ToViewer(<-0.92, 0.95, 0.03>) }
  union {
    Limb(<-0.26, 0, 0>, 0.03, <-0.26, 0, 0.42>, 0.025) Limb(<0.26, 0, 0>, 0.03, <0.26, 0, 0.42>, 0.025)
    Limb(<-0.30, 0, 0.40>, 0.025, <0.30, 0, 0.40>, 0.025)
    #for (I, 0, 2) object { Glaive(0.95) scale <0.9, 0.9, 1> rotate x*8 translate <-0.17 + I*0.17, 0.10, 0> } #end
    texture { Bent } ToViewer(<1.04, 0.12, 0.03>)
  }
  object { Drop(<-0.02, 0.20, 0.98>, 0.08, 0.05, Candle) }
  Flowers(<-1.2, 0.7, 0.03>, <0.6, 1.2, 0.03>, 24, <0.97, 0.95, 0.90>)
  object { Bush(0.14, GrassGreen) translate <0.62, 1.05, 0.03> }
}
