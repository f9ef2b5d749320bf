// make: size=200x200 cut=stand
// Casks, and gold in bars
#declare Race = "dwarves";
#include "kit.inc"
#include "../buildings/_dwarves.inc"
StandingFrame(2.5, 0.34) Daylight(true)
union {
  #for (I, 0, 2)
    object { Cask(0.185, 0.46) translate <-0.30 + I*0.20, 0.08, (I = 1 ? 0.49 : 0.175)> }
  #end
  #for (R, 0, 2) #for (I, 0, 2 - R)
    object {
      Block(<-0.055, -0.11, 0>, <0.055, 0.11, 0.075>, 0.012, 0)
      translate <0.13 + I*0.125 + R*0.0625, 0.24, R*0.078> texture { Gold }
    }
  #end #end
  scale 0.80
}
