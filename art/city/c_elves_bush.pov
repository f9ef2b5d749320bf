// make: size=200x180 cut=stand
#declare Race = "elves";
#include "kit.inc"
StandingFrame(1.6, 0.36) Daylight(true)
union {
  Bush(0.60, Greens(<0.34, 0.58, 0.36>))
  #for (I, 0, 70)
    #local A = I*2.4 + Roll(-0.3, 0.3); #local T = Roll(0.15, 1.4);
    #local P = <cos(A)*cos(T)*0.53, sin(A)*cos(T)*0.53, 0.20 + sin(T)*0.42>; #local Out = vnormalize(P - z*0.2);
    sphere { P, 0.034 Plain((mod(I, 3) ? <0.97, 0.90, 0.97> : <0.72, 0.56, 0.95>)) }
    sphere { P + Out*0.025, 0.016 Plain(<0.98, 0.80, 0.30>) }
  #end
}
