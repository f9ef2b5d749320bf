// make: size=140x340 cut=stand
#declare Race = "dwarves";
#include "kit.inc"
#include "dwarves.inc"
StandingFrame(2.38, 0.10) Daylight(false)
union {
  Stone(<0.16, 0.16, 0.08>, <0, 0, 0.03>, 0) cylinder { 0, z*1.35, 0.028 texture { BronzePlate } }
  object { ClanCloth(0.42, 0.74, RaceColour) translate z*1.26 }
  object { HammerSign scale 0.17 translate z*1.34 texture { Gold } }
  rotate z*-45
}
