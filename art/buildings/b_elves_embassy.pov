// make: size=512x560
// The guests' court: a hanging room for each people, in its colour, on one wide bough
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Guests = array[3] { <0.20, 0.38, 0.78>, <0.86, 0.50, 0.17>, <0.78, 0.22, 0.18> };
#declare Foot = <-0.52, -0.52, 0>; #declare Fork = <-0.50, -0.54, 1.75>;
#declare Path = array[4] { Foot, <-0.46, -0.58, 0.6>, <-0.58, -0.46, 1.2>, Fork };
#declare Widths = array[4] { 0.36, 0.28, 0.24, 0.22 };
#declare Elder = Grow(Path, Widths, 7, 0.20)
#declare LeftEnd = At(0.13, 0.27, -0.8); #declare RightEnd = At(0.87, 0.27, -0.8);
#declare Poles = array[3] { <-0.98, 0.30, 0.03>, <0.28, 0.98, 0.03>, <1.06, 0.05, 0.03> };
#macro HangingRoom(P, R, C, Up)
  object { Pod(R, C) rotate z*Roll(-8, 8) translate P }
  #for (S, -1, 1, 2) cylinder { P + z*R*2.2, P + z*(R*2.2 + Up) + <S*0.05, -S*0.05, 0>, 0.014 texture { Straw } } #end
  cone { P + z*R*-0.02, R*0.5, P - z*R*0.45, 0.01 texture { Bent } } sphere { P - z*R*0.45, 0.035 texture { Gold } }
#end
union {
  Meadow(40) Flags(<-0.2, 0.80, 0.03>, <1.24, 1.24, 0.03>, 0.2) Flags(<0.80, -0.2, 0.03>, <1.24, 0.80, 0.03>, 0.2)
  SteppingStones(<-0.20, -0.20, 0>, <0.75, 0.75, 0>, 0.17)
  object { Elder texture { OldBark } }
  union { Roots(Foot, 0.36, 0.5, -50, 24, 4) Roots(Foot, 0.36, 0.5, 66, 140, 4) texture { OldBark } }
  union {
    Bough(Fork - z*0.25, <-0.9, -0.1, 2.15>, LeftEnd, 0.20, 0.06)
    Bough(Fork - z*0.25, <-0.1, -0.9, 2.15>, RightEnd, 0.20, 0.06)
    Bough(Fork - z*0.2, Fork + z*0.3, At(0.53, 0.20, -1.1), 0.18, 0.06)
    Bough(Fork - z*0.25, Fork + <0.3, 0.3, 0.25>, At(0.50, 0.30, -0.1), 0.12, 0.05)
    texture { OldBark }
  }
  Foliage(<0.34, 0.58, 0.36>, <0.98, 0.94, 0.86>)
  Crown(0.55, 0.135, -1.1, 1.50, 0.52, 6) Crown(0.15, 0.235, -0.8, 0.86, 0.34, 5)
  Crown(0.85, 0.235, -0.8, 0.86, 0.34, 5) Cloud(At(0.33, 0.245, -0.9), <0.24, 0.24, 0.13>)
  HangingRoom(At(0.175, 0.525, -0.8), 0.27, Guests[0], 0.45)
  HangingRoom(At(0.815, 0.515, -0.8), 0.27, Guests[2], 0.45) HangingRoom(At(0.655, 0.47, -0.2), 0.25, Guests[1], 0.35)
  DoorInBark(Elder, 0.36, 0.62, Foot + z*0.03, 46) OnBark(Elder, RoundWindow(0.10), 0.16, <-0.48, -0.56, 0.98>, 44)
  OnBark(Elder, LeafShield(0.19), 0.2, <-0.56, -0.48, 1.36>, 50)
  // the court: an arch of welcome, the guests' colours, a table laid for them
  object { SlimArch(0.84, 0.98, 0.038) ToViewer(<0.72, 0.72, 0.03>) }
  object { Drop(<0.72, 0.72, 1.00>, 0.12, 0.055, Candle) }
  #for (I, 0, 2)
    union {
      Limb(0*x, 0.024, z*0.92, 0.018) sphere { z*0.95, 0.035 texture { Gold } }
      mesh {
        triangle { <0, 0, 0.90>, <0.30, 0, 0.80>, <0, 0, 0.58> }
        triangle { <0, 0.002, 0.90>, <0.30, 0.002, 0.80>, <0, 0.002, 0.58> } Cloth(Guests[I])
      }
      texture { Bent } ToViewer(Poles[I])
    }
  #end
  union {
    cylinder { z*0.24, z*0.28, 0.25 texture { Planks[2] } } cone { 0, 0.12, z*0.25, 0.06 texture { Bent } }
    #for (I, 0, 4)
      sphere { vrotate(<0.14, 0, 0.31>, z*I*72), 0.045 Plain((mod(I, 2) ? <0.80, 0.24, 0.18> : <0.94, 0.72, 0.26>)) }
      cylinder {
        vrotate(<0.40, 0, 0>, z*(I*72 + 30)), vrotate(<0.40, 0, 0.15>, z*(I*72 + 30)), 0.075 texture { Pick(Timbers) }
      }
    #end
    cone { z*0.28, 0.035, z*0.42, 0.05 texture { Gold } } translate <-0.55, 0.78, 0.03>
  }
  Flowers(<-1.2, -0.4, 0.03>, <-0.8, 1.2, 0.03>, 20, <0.97, 0.95, 0.90>)
  Flowers(<-0.2, -1.2, 0.03>, <1.2, -0.8, 0.03>, 20, <0.70, 0.52, 0.88>)
}
