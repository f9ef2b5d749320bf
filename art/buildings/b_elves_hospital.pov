// make: size=512x512
// The house of healing: a weeping cherry over a warm spring
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Foot = <0.02, -0.62, 0>; #declare Top = At(0.60, 0.26, -1.0);
#declare Path = array[4] { Foot, <0.10, -0.66, 0.45>, <-0.04, -0.60, 0.95>, Top };
#declare Widths = array[4] { 0.50, 0.40, 0.32, 0.22 };
#declare Cherry = Grow(Path, Widths, 7, 0.22)
#declare Pink = Greens(<0.93, 0.64, 0.70>)
// Hanging twigs in bloom from P down to the height Low
#macro Drape(P, Low)
  #local N = ceil((P.z - Low)/0.085);
  cylinder { P, <P.x, P.y, Low>, 0.008 texture { DarkBent } }
  #for (I, 0, N)
    object {
      Leaves scale (0.085 - 0.045*I/N)*<1, 1, 1.15> rotate z*Roll(0, 360)
      translate <P.x + Roll(-0.02, 0.02), P.y + Roll(-0.02, 0.02), P.z - I*(P.z - Low)/N>
      texture { Pick(Pink) }
    }
  #end
#end
// The healers' sign: a cross of four leaves
#macro HealersSign(S)
  union {
    cylinder { y*-0.03, y*0.005, S*1.25 Plain(<0.16, 0.50, 0.46>) } torus { S*1.25, S*0.12 texture { Gold } }
    #for (I, 0, 3)
      intersection {
        cylinder { <-S*0.42, 0, S*0.52>, <-S*0.42, 0.03, S*0.52>, S*0.68 }
        cylinder { <S*0.42, -1, S*0.52>, <S*0.42, 1, S*0.52>, S*0.68 }
        rotate y*I*90 texture { pigment { srgb <0.99, 0.98, 0.93> } finish { emission 0.15 diffuse 0.9 } }
      }
    #end
  }
#end
union {
  Meadow(50)
  object { Cherry texture { OldBark } }
  union { Roots(Foot, 0.48, 0.45, -50, 34, 4) Roots(Foot, 0.48, 0.4, 78, 150, 3) texture { OldBark } }
  union {
    Bough(<-0.04, -0.60, 0.95>, <-0.3, -0.2, 1.45>, At(0.34, 0.36, -0.5), 0.18, 0.06)
    Bough(<0.0, -0.62, 1.0>, <0.5, -0.9, 1.45>, At(0.84, 0.34, -0.6), 0.18, 0.06)
    texture { OldBark }
  }
  Foliage(<0.90, 0.60, 0.67>, <1.0, 0.95, 0.92>)
  SmokeBough(<-0.20, -0.42, 1.05>, 0.35, 0.25, -0.2, 0.07)
  Crown(0.60, 0.185, -1.1, 2.0, 0.72, 7) Crown(0.84, 0.30, -0.7, 0.80, 0.36, 4) Crown(0.33, 0.335, -0.7, 0.80, 0.30, 4)
  #for (I, 0, 13)
    #local C = 0.26 + I*0.050; #local P = At(C, 0.30 + 0.05*abs(sin(I*1.7)), -0.35 - 0.35*abs(sin(I*2.1)));
    #if (abs(C - 0.56) > 0.07) Drape(P, P.z - Roll(0.35, 0.75)) #end
  #end
  DoorInBark(Cherry, 0.42, 0.68, Foot + z*0.03, 56) OnBark(Cherry, RoundWindow(0.12), 0.2, <0.02, -0.62, 0.92>, 48)
  OnBark(Cherry, RoundWindow(0.10), 0.2, <0.06, -0.64, 0.72>, 8)
  // the warm spring
  union {
    cylinder {
      0, z*0.03, 0.40
      texture {
        pigment { bozo color_map { [0 srgb <0.34, 0.72, 0.74>] [1 srgb <0.62, 0.90, 0.88>] } scale 0.2 }
        finish { diffuse 0.9 specular 0.5 roughness 0.02 }
      }
    }
    #for (I, 0, 14) Boulder(<0.19, 0.19, 0.16>*Roll(0.8, 1.2), vrotate(<0.42, 0, 0.02>, z*I*25.7), Pavers) #end
    #for (I, 0, 5)
      sphere { vrotate(<Roll(0.1, 0.3), 0, 0.035>, z*I*70), 0.022 scale <1, 1, 1> Plain(<0.98, 0.80, 0.84>) }
    #end
    translate <-0.62, 0.60, 0.03>
  }
  union {
    Limb(<-0.24, 0, 0>, 0.04, <-0.20, 0, 0.80>, 0.03) Limb(<0.24, 0, 0>, 0.04, <0.20, 0, 0.80>, 0.03)
    Limb(<-0.30, 0, 0.78>, 0.03, <0.30, 0, 0.78>, 0.03)
    object { HealersSign(0.19) translate <0, 0.06, 0.48> } texture { Bent } ToViewer(<0.20, 0.86, 0.03>)
  }
  // herbs
  #for (R, 0, 2)
    object { Block(<0.62, 0.10 + R*0.32, 0.02>, <1.20, 0.30 + R*0.32, 0.11>, 0.03, 0.01) Plain(<0.40, 0.27, 0.16>) }
    #for (I, 0, 3)
      object {
        Leaves scale Roll(0.065, 0.085) translate <0.70 + I*0.14, 0.20 + R*0.32, 0.15> texture { Pick(GrassGreen) }
      }
    #end
  #end
  Flowers(<0.65, 0.14, 0.10>, <1.18, 0.26, 0.10>, 12, <0.62, 0.42, 0.80>)
  Flowers(<0.65, 0.78, 0.10>, <1.18, 0.90, 0.10>, 12, <0.97, 0.95, 0.90>)
  Flowers(<-1.2, -0.2, 0.03>, <1.2, 1.2, 0.03>, 40, <0.98, 0.76, 0.80>)
  SteppingStones(<0.20, -0.10, 0>, <0.45, 1.1, 0>, 0.16)
  object { Drop(At(0.74, 0.42, -0.2), 0.14, 0.055, Candle) }
}
