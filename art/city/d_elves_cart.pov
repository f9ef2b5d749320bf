// make: size=200x190
// Half a shell on wheels under a leaf
#declare Race = "elves";
#include "kit.inc"
#include "../buildings/_elves.inc"
StandingFrame(2.5, 0.24) Daylight(true)
union {
  intersection { sphere { 0, 1 scale <0.72, 0.38, 0.44> } plane { z, 0 } translate z*0.84 texture { Planks[1] } }
  #for (I, 0, 23)
    Limb(<0.72*cos(I*pi/12), 0.38*sin(I*pi/12), 0.84>, 0.036, <0.72*cos((I + 1)*pi/12), 0.38*sin((I + 1)*pi/12), 0.84>,
        0.036)
  #end
  #for (S, -1, 1, 2)
    object { Wheel(0.36) translate <-0.06, S*0.45, 0.36> }
    object { SlimArch(0.66, 0.56, 0.030) rotate z*90 translate <S*0.42 - 0.04, 0, 0.82> }
    Limb(<0.60, S*0.20, 0.70>, 0.040, <0.92, S*0.18, 0.52>, 0.034)
    Limb(<0.92, S*0.18, 0.52>, 0.034, <1.16, S*0.17, 0.56>, 0.026)
  #end
  object { Basket(0.50, <0.86, 0.30, 0.22>) translate <-0.26, 0, 0.64> }
  object { Basket(0.46, <0.62, 0.36, 0.70>) translate <0.24, 0, 0.64> }
  object { RoofLeaf(1.62, 0.98, 0.16, <0.36, 0.66, 0.30>) translate <-0.88, 0, 1.32> }
  texture { Ivory } scale 0.70 rotate z*-8 translate <0.14, 0.30, 0> scale 0.60
}
