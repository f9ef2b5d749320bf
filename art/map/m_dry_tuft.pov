// make: size=120x96
#include "kit.inc"
StandingFrame(1.6, 0.12) Daylight(true)
union {
  #for (I, 0, 9)
    object {
      Blades scale Roll(0.42, 0.62)*<0.9, 0.9, 1> rotate z*I*40 translate <Roll(-0.12, 0.12), Roll(-0.12, 0.12), 0>
      texture { pigment { srgb <0.80, 0.68, 0.36>*Roll(0.82, 1.12) } finish { diffuse 0.9 } }
    }
  #end
}
