// make: size=240x192 cut=stand
#include "kit.inc"
StandingFrame(1.6, 0.42) Daylight(true)
union {
  Boulder(<1.05, 0.9, 1.15>, <-0.08, -0.1, 0.36>, Rocks) Boulder(<0.7, 0.62, 0.7>, <0.36, 0.14, 0.2>, Rocks)
  Boulder(<0.5, 0.5, 0.42>, <-0.30, 0.38, 0.12>, Rocks) Boulder(<0.6, 0.5, 0.8>, <-0.42, -0.30, 0.34>, Rocks)
  Boulder(<0.26, 0.24, 0.2>, <0.26, 0.48, 0.05>, Rocks) #for (I, 0, 8) Tuft(vrotate(<0.52, 0, 0>, z*(I*42)), 0.14) #end
}
