// make: size=200x180 cut=stand
#declare Race = "dwarves";
#include "kit.inc"
StandingFrame(1.6, 0.34) Daylight(true)
union {
  #local R = array[4][2] {
    { <0.85, 0.75, 0.75>, <-0.06, -0.1, 0.28> }, { <0.55, 0.5, 0.5>, <0.30, 0.14, 0.18> },
    { <0.45, 0.45, 0.36>, <-0.22, 0.32, 0.12> }, { <0.5, 0.45, 0.55>, <-0.34, -0.22, 0.26> }
  };
  #for (I, 0, 3) object { Boulders[I] scale R[I][0]*0.6 rotate z*I*70 translate R[I][1] texture { Rocks[I + 2] } }
    #for (K, 0, 6)
      #local A = radians(Roll(-10, 100)); #local T = radians(Roll(10, 75));
      object {
        Boulders[mod(K, 5)] scale Roll(0.05, 0.085) rotate z*K*50
        translate R[I][1] + <cos(A)*cos(T), sin(A)*cos(T), sin(T)>*R[I][0]*0.5 texture { Gold }
      }
    #end
    #end
}
