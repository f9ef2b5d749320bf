// make: size=200x240 cut=stand
// Great leaves leaning together, a light over the way in
#declare Race = "elves";
#include "kit.inc"
#include "../buildings/_elves.inc"
StandingFrame(2, 0.37) Daylight(true)
union {
  cone { 0, 0.34, z*0.66, 0.05 texture { Dark } }
  #for (I, 0, 6)
    object {
      RoofLeaf(0.92, 0.48, 0.10, (mod(I, 2) ? <0.30, 0.62, 0.30> : <0.46, 0.70, 0.26>)) rotate y*61 rotate z*(I*45 + 90)
      translate z*(0.80 + 0.02*mod(I, 2))
    }
  #end
  object { Drop(<0.19, 0.19, 0.66>, 0.14, 0.055, Candle) } cone { z*0.76, 0.05, z*0.95, 0.004 texture { Gold } }
  #for (I, 0, 8) Tuft(vrotate(<0.45, 0, 0>, z*I*40), 0.09) #end
}
