// make: size=200x240 cut=stand
// Hides laced over crossed poles
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
StandingFrame(2, 0.37) Daylight(true)
union {
  object { Tent(0.40, 0.70, 45, OchreHides) }
  #for (I, 0, 5) Tuft(vrotate(<0.44, 0, 0>, z*(I*52 + 80)), 0.08) #end scale 0.88
}
