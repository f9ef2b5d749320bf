// make: size=200x180 cut=stand
#declare Race = "elves";
#include "kit.inc"
StandingFrame(1.6, 0.36) Daylight(true)
union {
  Bush(0.60, Greens(<0.34, 0.58, 0.36>))
  #for (I, 0, 46)
    #local A = Roll(0, 2*pi); #local T = Roll(0.2, 1.4);
    sphere {
      <cos(A)*cos(T)*0.54, sin(A)*cos(T)*0.54, 0.20 + sin(T)*0.44>, 0.045
      Plain((mod(I, 3) ? <0.95, 0.86, 0.96> : <0.72, 0.60, 0.95>))
    }
  #end
}
