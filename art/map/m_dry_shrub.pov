// make: size=180x144
#include "kit.inc"
StandingFrame(1.6, 0.22) Daylight(true)
union {
  #for (I, 0, 60)
    #local A = radians(I*137.5); #local T = radians(Roll(15, 85));
    #local Q = <cos(A)*cos(T), sin(A)*cos(T), sin(T)>*Roll(0.38, 0.58); Limb(<0, 0, 0.02>, 0.016, Q*0.6, 0.012)
    Limb(Q*0.6, 0.012, Q, 0.005)
    object {
      Leaves scale Roll(0.035, 0.06) translate Q
      texture { pigment { srgb <0.62, 0.56, 0.27>*Roll(0.8, 1.15) } finish { diffuse 0.9 } }
    }
    #end Plain(<0.48, 0.36, 0.22>) }
