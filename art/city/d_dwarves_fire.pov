// make: size=200x200 cut=stand
// A bowl of embers on a hewn foot
#declare Race = "dwarves";
#include "kit.inc"
#include "../buildings/_dwarves.inc"
StandingFrame(2.78, 0.3) Daylight(true)
union {
  Hewn(<-0.22, -0.22, 0>, <0.22, 0.22, 0.07>) Hewn(<-0.14, -0.14, 0.06>, <0.14, 0.14, 0.22>)
  cone { z*0.20, 0.12, z*0.40, 0.29 texture { BronzePlate } }
  torus { 0.285, 0.03 rotate x*90 translate z*0.40 texture { Gold } }
  cylinder { z*0.36, z*0.405, 0.26 texture { Dark } }
  #for (I, 0, 18)
    #local R = 0.21*sqrt(I/18);
    object {
      Boulders[mod(I, 5)] scale Roll(0.05, 0.075) translate <cos(I*2.4)*R, sin(I*2.4)*R, 0.42 + 0.08*(1 - R/0.21)>
      #if (mod(I, 4)) texture { Ember } #else texture { Dark } #end
    }
  #end
  #for (I, 0, 1) object { HammerSign scale 0.12 translate <0, 0.15, 0.08> rotate z*-90*I texture { Gold } } #end
}
