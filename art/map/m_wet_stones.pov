// make: size=160x80
#include "kit.inc"
StandingFrame(1.6, 0.26) Daylight(true)
#declare Wet = PaverFamily(<0.40, 0.43, 0.45>, 1.2);
union {
  Boulder(<0.42, 0.38, 0.24>, <0.16, -0.16, 0.04>, Wet) Boulder(<0.34, 0.3, 0.2>, <-0.20, -0.02, 0.03>, Wet)
  Boulder(<0.26, 0.24, 0.16>, <0.02, 0.20, 0.03>, Wet) Boulder(<0.2, 0.18, 0.13>, <-0.12, -0.32, 0.02>, Wet)
  Boulder(<0.17, 0.16, 0.11>, <0.26, 0.13, 0.02>, Wet)
}
