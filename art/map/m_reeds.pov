// make: size=140x160
#include "kit.inc"
StandingFrame(1.6, 0.20) Daylight(true)
union {
  #for (I, 0, 26)
    #local P = <Roll(-0.2, 0.2), Roll(-0.2, 0.2), 0>; #local Q = P*1.8 + z*Roll(0.65, 1.05);
    cone { P, 0.016, Q, 0.006 Plain(<0.45, 0.58, 0.26>*Roll(0.8, 1.15)) }
    #if (mod(I, 3) = 0) Limb(P + (Q - P)*0.80, 0.030, P + (Q - P)*0.97, 0.030) #end
  #end
  #for (I, 0, 7)
    object {
      Blades scale Roll(0.42, 0.62)*<0.8, 0.8, 1> rotate z*I*50 translate <Roll(-0.15, 0.15), Roll(-0.15, 0.15), 0>
      texture { Pick(GrassGreen) }
    }
  #end
  Plain(<0.46, 0.28, 0.15>) }
