// make: size=180x144
#include "kit.inc"
StandingFrame(1.6, 0.22) Daylight(true)
#declare Withered = Greens(<0.62, 0.54, 0.26>)
#declare Sparse = LeafBall(48, 0.24)
union {
  #for (I, 0, 27)
    #local A = radians(I*137.5); #local T = radians(Roll(22, 80)); #local Way = <cos(A)*cos(T), sin(A)*cos(T), sin(T)>;
    #local P = Way*0.22 + z*0.02; #local Q = Way*Roll(0.36, 0.50) + z*0.04;
    Limb(<0, 0, 0.02>, 0.020, P, 0.014) Limb(P, 0.014, Q, 0.006)
    object { Sparse scale Roll(0.09, 0.13) rotate <I*40, I*70, 0> translate Q texture { Pick(Withered) } }
  #end
  Plain(<0.48, 0.36, 0.22>)
}
