// make: size=150x96
#include "kit.inc"
StandingFrame(1.6, 0.26) Daylight(true)
union {
  #for (I, 0, 12)
    #local A = radians(I*137.5);
    object {
      Blades scale <0.8, 0.8, 1>*Roll(0.28, 0.42)*(1 - 0.035*I) rotate z*I*40 translate <cos(A), sin(A), 0>*0.085*sqrt(I)
      texture { pigment { srgb <0.84, 0.70, 0.38>*Roll(0.80, 1.12) } finish { diffuse 0.9 } }
    }
  #end
}
