// make: size=320x320
#include "kit.inc"
Frame(0.92, 0, 0.74) Daylight(true)
union {
  #local T = array[13] {
    <-1.0, -0.9, 1>, <-0.1, -1.15, 0>, <-1.2, 0.1, 0>, <0.85, -0.95, 1>, <-0.45, -0.35, 0>, <0.35, -0.35, 1>,
        <-0.95, 0.85, 1>, <1.15, -0.2, 0>, <-0.2, 0.45, 1>, <0.55, 0.35, 0>, <0.1, 1.05, 0>, <1.0, 0.75, 1>,
        <0.55, 1.15, 3>
  };
  #for (I, 0, 12)
    #switch (T[I].z)
      #case (0)
      object {
        #if (mod(I, 5) = 2) LeafTree(Roll(1.35, 1.6), GrassGreen) #else LeafTree(Roll(1.35, 1.6), OakGreen) #end
        translate <T[I].x, T[I].y, 0>
      }
      #break #case (1) object { Conifer(Roll(1.55, 1.9), PineGreen) translate <T[I].x, T[I].y, 0> } #break #else
      object { Bush(0.3, OakGreen) translate <T[I].x, T[I].y, 0> }
    #end
  #end
  object { Bush(0.26, GrassGreen) translate <-0.55, 1.2, 0> } object { Bush(0.24, OakGreen) translate <1.35, 0.3, 0> }
}
