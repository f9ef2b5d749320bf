// make: size=200x200 cut=stand
// Better not to ask what boils in it
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
StandingFrame(2.78, 0.3) Daylight(true)
union {
  #for (I, 0, 8) Stone(<0.12, 0.11, 0.10>, vrotate(<0.27, 0, 0.03>, z*I*40), I*40) #end
  object { Kettle(0.53, <0.50, 0.82, 0.20>) }
  #for (I, 0, 3) sphere { vrotate(<0.06, 0, 0.255>, z*I*90), 0.020 + 0.006*I Plain(<0.66, 0.94, 0.34>) } #end
  object { Bones(0.06, 3) translate <0.24, 0.24, 0> }
}
