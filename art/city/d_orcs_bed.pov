// make: size=200x200 cut=stand
// Pumpkins, and somebody who minds them
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
StandingFrame(2.38, 0.32) Daylight(true)
union {
  #for (Side, 0, 3)
    union { #for (I, 0, 3) Paver(<0.22, 0.15, 0.13>, <-0.36 + I*0.24, 0.40, 0.05>, Roll(-14, 14)) #end
      rotate z*Side*90 }
  #end
  box { <-0.40, -0.40, 0>, <0.40, 0.40, 0.09> texture { Mud } }
  #for (I, 0, 7)
    #local P = <-0.25 + mod(I + (I > 3), 3)*0.25, -0.25 + floor((I + (I > 3))/3)*0.25, 0.08>;
    union {
      #for (K, 0, 7)
        sphere {
          0, 0.07 scale <0.9, 0.72, 1.15> translate x*0.058 rotate z*K*45 translate z*0.07
          Plain(<0.95, 0.50, 0.10>*Roll(0.88, 1.06))
        }
      #end
      cone { z*0.12, 0.022, <0.02, 0, 0.21>, 0.012 Plain(<0.34, 0.44, 0.16>) }
      scale Roll(0.85, 1.2) translate P
    }
    object { Leaves scale 0.055 translate P + <0.11, 0.10, 0.04> texture { Pick(GrassGreen) } }
  #end
  Pole(z*0.05, z*0.46, 0.025) object { Skull(0.22) rotate z*45 translate z*0.42 }
  scale 0.66
}
