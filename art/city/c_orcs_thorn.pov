// make: size=200x200 cut=stand
#declare Race = "orcs";
#include "kit.inc"
StandingFrame(1.6, 0.30) Daylight(true)
union {
  #for (I, 0, 30)
    #local A = radians(I*137.5); #local T = radians(Roll(18, 82));
    #local Q = <cos(A)*cos(T), sin(A)*cos(T), sin(T)>*Roll(0.45, 0.68); #local R = Q*0.5 + <-sin(A), cos(A), 0.4>*0.14;
  Limb(<0, 0, 0>, 0.035, R, 0.028) cone { R, 0.028, Q, 0.006 }
  #if (mod(I, 2)) sphere { R*0.5 + Q*0.5 + z*0.03, 0.042 Plain(<0.86, 0.16, 0.12>) } #end
  #for (K, 0, 3) #local P = R + (Q - R)*(K/4); cone { P, 0.016, P + <cos(A + K*2), sin(A + K*2), 0.5>*0.10, 0.002 } #end
  #end
  texture {
    pigment { bozo color_map { [0.1 srgb <0.34, 0.20, 0.15>] [0.9 srgb <0.55, 0.33, 0.22>] } scale 0.1 }
    finish { diffuse 0.9 }
  }
  }
