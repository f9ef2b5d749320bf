// make: size=512x560
// The halls of the guard: a hall that grew between two old trees
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare LeftTop = At(0.24, 0.18, -1.2);
#declare LeftPath = array[4] { <-1.00, 0.14, 0>, <-0.92, 0.10, 0.6>, <-1.02, 0.02, 1.25>, LeftTop };
#declare LeftWidths = array[4] { 0.34, 0.28, 0.21, 0.14 };
#declare LeftTree = Grow(LeftPath, LeftWidths, 7, 0.20)
#declare RightTop = At(0.80, 0.32, -0.9);
#declare RightPath = array[4] { <0.22, -0.98, 0>, <0.14, -0.92, 0.55>, <0.26, -1.00, 1.05>, RightTop };
#declare RightWidths = array[4] { 0.32, 0.26, 0.19, 0.12 };
#declare RightTree = Grow(RightPath, RightWidths, 7, 0.20)
#declare LeafGreen = <0.20, 0.50, 0.30>;
union {
  Plot(1.38, Earth) Rim(1.38, 34) SteppingStones(<-0.1, -0.1, 0>, <0.95, 0.95, 0>, 0.17)
  union {
    object { LeftTree } object { RightTree } Roots(<-1.00, 0.14, 0.02>, 0.32, 0.4, 20, 150, 4)
    Roots(<0.22, -0.98, 0.02>, 0.30, 0.4, -60, 60, 4)
    Bough(<-1.00, 0.04, 1.15>, <-0.8, -0.4, 1.5>, At(0.45, 0.25, -1.3), 0.13, 0.05)
    Bough(<-0.99, 0.06, 1.05>, <-1.1, 0.5, 1.1>, At(0.10, 0.37, -0.7), 0.11, 0.04)
    texture { OldBark }
  }
  // the hall: stems side by side, a door, a roof of leaves
  union {
    #for (I, 0, 16)
      #local X = -0.80 + I*0.10; Limb(<X, 0.02*mod(I, 2), 0>, 0.062, <X*0.96, 0.02*mod(I*3, 2) - 0.03, 0.95>, 0.054)
    #end
    box { <-0.8, -0.4, 0>, <0.8, -0.02, 0.9> }
    object { LeafDoor(0.46, 0.74) translate <0, 0.08, 0> }
    #for (S, -1, 1, 2) object { LeafShield(0.21) translate <S*0.50, 0.09, 0.50> } #end
    #for (K, 0, 1)
      #for (I, 0, 6 - K)
        object {
          RoofLeaf(0.80 - K*0.14, 0.46, 0.07, LeafGreen*Roll(0.82, 1.16)*(1 + K*0.12)) rotate y*(36 - K*8) rotate z*90
          translate <-0.84 + (I + K*0.5)*0.28, -0.30 - K*0.12, 1.26 + K*0.10 + 0.01*mod(I, 2)>
        }
      #end
    #end
    Limb(<-0.95, -0.36, 1.28>, 0.06, <0.95, -0.36, 1.28>, 0.06)
    texture { Bent } ToViewer(<-0.34, -0.34, 0.03>)
  }
  Foliage(<0.25, 0.50, 0.22>, <0.66, 0.74, 0.26>)
  SmokeBough(<0.16, -0.90, 0.85>, 0.70, 0.25, -0.6, 0.07)
  Crown(0.23, 0.144, -1.2, 1.50, 0.62, 6) Crown(0.46, 0.235, -1.4, 0.75, 0.34, 4) Crown(0.12, 0.37, -0.7, 0.66, 0.30, 4)
  Crown(0.845, 0.315, -0.95, 0.95, 0.46, 5)
  OnBark(LeftTree, RoundWindow(0.10), 0.16, <-0.96, 0.08, 0.78>, 60)
  OnBark(RightTree, RoundWindow(0.09), 0.16, <0.18, -0.94, 0.70>, 36)
  // the drill ground
  object { Standard(1.05) ToViewer(<-0.92, 0.82, 0.03>) } object { Standard(1.05) ToViewer(<0.72, -0.46, 0.03>) }
  #for (I, 0, 2)
    object { Dummy(0.52) rotate z*(-45 + Roll(-14, 14)) translate <-0.52 + I*0.42, 0.92 - I*0.02, 0.03> }
  #end
  union {
    Limb(<-0.3, 0, 0>, 0.03, <-0.3, 0, 0.42>, 0.025) Limb(<0.3, 0, 0>, 0.03, <0.3, 0, 0.42>, 0.025)
    Limb(<-0.34, 0, 0.40>, 0.025, <0.34, 0, 0.40>, 0.025)
    #for (I, 0, 3) object { Glaive(0.98) scale <0.9, 0.9, 1> rotate x*8 translate <-0.22 + I*0.15, 0.10, 0> } #end
    texture { Bent } rotate z*-80 translate <1.05, 0.36, 0.03>
  }
  object { LeafShield(0.20) rotate x*14 ToViewer(<1.08, 0.86, 0.20>) }
  object { Barrel(0.2) translate <0.95, 0.98, 0.03> }
  object { Drop(<-0.40, 0.46, 1.05>, 0.02, 0.05, Candle) }
}
