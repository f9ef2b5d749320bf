// make: size=200x180 cut=stand
#declare Race = "orcs";
#include "kit.inc"
StandingFrame(1.6, 0.45) Daylight(true)
// The ribs of something large, half sunk
union {
  #for (I, 0, 4)
    #for (S, -1, 1, 2)
      #local X = -0.42 + I*0.19; #local H = 0.46 + 0.14*sin(pi*(I + 0.5)/5);
      Limb(<X, S*0.30, 0>, 0.035, <X, S*0.32, H*0.55>, 0.040) Limb(<X, S*0.32, H*0.55>, 0.040, <X, S*0.06, H>, 0.035)
    #end
  #end
  #for (I, 0, 8) sphere { <-0.50 + I*0.125, 0, 0.50 + 0.13*sin(pi*I/8)>, 0.058 } #end
  object { Skull(0.42) rotate z*20 translate <0.42, 0.16, 0> }
  Limb(<-0.30, 0.50, 0.04>, 0.035, <-0.02, 0.44, 0.04>, 0.035)
  Plain(<0.88, 0.83, 0.70>) }
