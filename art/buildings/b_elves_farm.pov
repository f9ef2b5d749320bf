// make: size=512x560
// An apiary: hives in a flower meadow under a lime in bloom
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Path = array[4] { <-0.66, -0.34, 0>, <-0.58, -0.40, 0.5>, <-0.76, -0.46, 1.05>, <-0.62, -0.54, 1.75> };
#declare Widths = array[4] { 0.46, 0.38, 0.29, 0.20 };
#declare Lime = Grow(Path, Widths, 7, 0.24)
#declare Skep = union {
  #for (I, 0, 5) #local A = I/6*1.45; torus { 0.30*cos(A), 0.058 rotate x*90 translate z*(0.06 + 0.42*sin(A)) } #end
  sphere { 0, 0.30 scale <1, 1, 1.4> translate z*0.04 } sphere { z*0.52, 0.06 texture { Gold } }
  cylinder { <0.1, 0.2, 0.10>, <0.19, 0.34, 0.10>, 0.07 texture { Dark } } texture { Straw }
};
#macro Hive(P, S)
  union {
    object { Skep translate z*0.42 } cylinder { z*0.36, z*0.41, 0.40 texture { Pick(Planks) } }
    #for (I, 0, 2)
      Limb(vrotate(<0.36, 0, 0>, z*(I*120 + 45)), 0.04, vrotate(<0.22, 0, 0.37>, z*(I*120 + 45)), 0.035)
    #end
    texture { Ivory } scale S rotate z*Roll(-8, 8) translate P
  }
#end
#macro Bloom(A, B, Count, C)
  #for (I, 1, Count)
    #local P = A + (B - A)*<rand(Dice), rand(Dice), 0> + z*Roll(0.10, 0.19);
    cylinder { <P.x, P.y, 0>, P, 0.006 texture { GrassGreen[1] } }
    sphere { 0, 0.042 scale <1, 1, 0.65> translate P Plain(C*Roll(0.88, 1.1)) }
    sphere { P + z*0.018, 0.015 Plain(<0.98, 0.82, 0.30>) }
  #end
#end
union {
  Meadow(60)
  object { Lime texture { OldBark } }
  union {
    Roots(<-0.66, -0.34, 0.02>, 0.46, 0.5, -50, 40, 4) Roots(<-0.66, -0.34, 0.02>, 0.46, 0.45, 98, 150, 2)
    texture { OldBark }
  }
  union {
    Bough(<-0.70, -0.46, 1.15>, <-0.35, -0.85, 1.35>, At(0.64, 0.30, -1.3), 0.16, 0.06)
    Bough(<-0.70, -0.46, 1.05>, <-0.95, 0.05, 1.15>, At(0.15, 0.36, -0.7), 0.15, 0.05)
    Bough(<-0.64, -0.50, 1.4>, <-0.6, -0.5, 1.9>, At(0.38, 0.2, -1.1), 0.20, 0.06)
    Bough(<-0.50, -0.50, 0.95>, <0.1, -0.45, 1.3>, At(0.82, 0.40, -0.2), 0.10, 0.03)
    texture { OldBark }
  }
  Foliage(<0.50, 0.61, 0.17>, <1.0, 0.88, 0.42>)
  SmokeBough(<-0.45, -0.60, 1.15>, 0.68, 0.22, -0.9, 0.07)
  Crown(0.36, 0.166, -1.1, 2.05, 0.70, 7)
  Crown(0.15, 0.345, -0.6, 0.85, 0.36, 4)
  Crown(0.81, 0.325, -0.6, 0.90, 0.34, 4)
  DoorInBark(Lime, 0.38, 0.64, <-0.64, -0.36, 0.03>, 64)
  OnBark(Lime, RoundWindow(0.13), 0.2, <-0.66, -0.42, 0.90>, 32)
  OnBark(Lime, RoundWindow(0.10), 0.16, <-0.70, -0.46, 1.05>, 84)
  // hives on stands, one more in the bough
  Hive(<0.20, -0.84, 0.03>, 0.74) Hive(<0.98, -0.52, 0.03>, 0.80) Hive(<0.55, 0.04, 0.03>, 0.86)
  object { Drop(At(0.76, 0.42, -0.2), 0.16, 0.055, Candle) }
  // the meadow, in stripes of colour
  Bloom(<-1.2, 0.40, 0.03>, <0.1, 0.62, 0.03>, 44, <0.62, 0.44, 0.86>)
  Bloom(<-1.2, 0.66, 0.03>, <0.4, 0.90, 0.03>, 50, <0.97, 0.95, 0.90>)
  Bloom(<-1.2, 0.94, 0.03>, <1.2, 1.2, 0.03>, 70, <0.93, 0.40, 0.34>)
  Bloom(<0.95, 0.0, 0.03>, <1.22, 0.9, 0.03>, 34, <0.62, 0.44, 0.86>)
  Bloom(<0.5, 0.45, 0.03>, <0.95, 0.9, 0.03>, 26, <0.98, 0.80, 0.30>)
  SteppingStones(<-0.40, 0.20, 0>, <0.45, 0.42, 0>, 0.16)
}
