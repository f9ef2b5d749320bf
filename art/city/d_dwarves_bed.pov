// make: size=200x200 cut=stand
// Mushrooms: they need no sun
#declare Race = "dwarves";
#include "kit.inc"
#include "../buildings/_dwarves.inc"
StandingFrame(2.38, 0.32) Daylight(true)
union {
  #for (Side, 0, 3)
    union { #for (I, 0, 1) Hewn(<-0.46 + I*0.44, 0.34, 0>, <-0.03 + I*0.44, 0.46, 0.14>) #end rotate z*Side*90 }
  #end
  box { <-0.38, -0.38, 0>, <0.38, 0.38, 0.09> Plain(<0.30, 0.21, 0.14>) }
  #for (I, 0, 8)
    #local C = (mod(I*2, 3) ? <0.92, 0.52, 0.14> : <0.82, 0.16, 0.12>);
    union {
      cone { 0, 0.050, z*0.17, 0.035 Plain(<0.96, 0.92, 0.82>) }
      intersection { sphere { 0, 0.125 scale <1, 1, 0.95> } plane { -z, 0 } translate z*0.15 Plain(C) }
      #for (K, 0, 5)
        sphere { vrotate(<0.098, 0, 0.225>, z*(K*60 + I*17)), 0.021 Plain(<1.0, 0.97, 0.90>) }
      #end
      sphere { z*0.27, 0.022 Plain(<1.0, 0.97, 0.90>) }
      scale Roll(0.85, 1.35) translate <-0.25 + mod(I, 3)*0.25, -0.25 + floor(I/3)*0.25, 0.08>
    }
  #end
  scale 0.66
}
