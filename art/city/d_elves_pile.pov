// make: size=200x200 cut=stand
// Birch that the wind broke, bound with a vine that still bears leaves. Elves fell no trees.
#declare Race = "elves";
#include "kit.inc"
#include "../buildings/_elves.inc"
StandingFrame(2.5, 0.34) Daylight(true)
#declare Birch = texture {
  pigment { bozo color_map { [0.62 srgb <0.95, 0.92, 0.84>] [0.70 srgb <0.26, 0.22, 0.20>] } scale <0.035, 0.16, 0.16> }
  finish { diffuse 0.9 }
};
#macro Fallen(Y, Z, R, Long)
  #local A = <-Long*Roll(0.9, 1.1), Y, Z>; #local B = <Long*Roll(0.9, 1.1), Y + Roll(-0.02, 0.02), Z>;
  cone { A, R, B, R*0.92 texture { Birch translate <Roll(0, 9), Y*7, Z*5> } }
  cylinder { B, B + x*0.012, R*0.80 Plain(<0.98, 0.80, 0.50>) } cylinder { B, B + x*0.016, R*0.36 Plain(<0.82, 0.58, 0.32>) }
#end
union {
  #for (Row, 0, 2) #for (I, 0, 2 - Row) Fallen((I - 1 + Row*0.5)*0.22, 0.11 + Row*0.19, 0.108, 0.48) #end #end
  #for (S, -1, 1, 2)
    #local P = array[7] {
      <S*0.22, -0.35, 0.06>, <S*0.25, -0.25, 0.29>, <S*0.21, -0.11, 0.54>, <S*0.24, 0.07, 0.61>, <S*0.21, 0.20, 0.42>,
      <S*0.24, 0.31, 0.22>, <S*0.20, 0.35, 0.03>
    };
    union { #for (I, 0, 5) Limb(P[I], 0.020, P[I + 1], 0.020) #end Plain(<0.30, 0.50, 0.16>) }
    #for (I, 1, 5)
      object { RoofLeaf(0.20, 0.11, 0.03, <0.42, 0.70, 0.24>) rotate z*Roll(-70, 160) translate P[I] + <0, 0.02, 0.03> }
    #end
  #end
  rotate z*8 scale 0.70
}
