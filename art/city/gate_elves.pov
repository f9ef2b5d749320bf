// make: size=400x360
// Two pale trees have grown together over the road; between them hangs the moon that holds a leaf.
#declare Race = "elves";
#include "kit.inc"
#include "walls.inc"
#declare Hedges = union {
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
}
#include "../buildings/_elves.inc"
GateFrame()
union {
  object { Hedges }
  union {
    #for (S, -1, 1, 2)
      #local Path = array[6] {
        <S*0.96, -0.40, -0.02>, <S*1.00, -0.42, 0.50>, <S*0.94, -0.42, 1.05>, <S*0.74, -0.42, 1.52>,
        <S*0.36, -0.42, 1.82>, <S*-0.10, -0.42 + S*0.06, 1.92>
      };
      #local Widths = array[6] { 0.27, 0.21, 0.18, 0.155, 0.125, 0.08 };
      object { Grow(Path, Widths, 6, 0.15) texture { PaleBark } }
      union {
        // a second stem winds around the first and carries the crown
        Bough(<S*1.20, -0.36, 0>, <S*0.96, -0.10, 0.85>, <S*1.10, -0.46, 1.95>, 0.13, 0.08)
        Bough(<S*0.76, -0.42, 1.46>, <S*0.62, -0.42, 1.85>, <S*0.60, -0.46, 2.12>, 0.09, 0.05)
        texture { PaleBark }
      }
      Foliage(<0.31, 0.57, 0.25>, <0.97, 0.94, 0.90>)
      Cloud(<S*1.12, -0.45, 2.12>, <0.52, 0.42, 0.30>) Cloud(<S*0.64, -0.50, 2.26>, <0.36, 0.34, 0.22>)
      Cloud(<S*1.34, -0.45, 1.72>, <0.26, 0.26, 0.17>)
      object { Drop(<S*0.44, -0.36, 1.74>, 0.20, 0.085, Candle) }
      object { LeafBanner(0.34, 0.70) translate <S*1.04, -0.16, 1.30> }
    #end
    object { LeafShield(0.36) translate <0, -0.24, 2.02> }
    rotate z*-45
  }
}
