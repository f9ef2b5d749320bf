// make: size=240x340 cut=stand
#declare Race = "elves";
#include "kit.inc"
#include "elves.inc"
StandingFrame(2.38, 0.10) Daylight(false)
union {
  Stone(<0.16, 0.16, 0.08>, <0, 0, 0.03>, 0) object { Standard(1.30) }
  rotate z*-45
}
