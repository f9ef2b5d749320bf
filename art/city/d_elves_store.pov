// make: size=200x200 cut=stand
// What the trees gave, in baskets
#declare Race = "elves";
#include "kit.inc"
#include "../buildings/_elves.inc"
StandingFrame(2.5, 0.34) Daylight(true)
union {
  object { Basket(0.40, <0.88, 0.30, 0.22>) translate <-0.14, -0.14, 0> }
  object { Basket(0.36, <0.60, 0.34, 0.70>) translate <0.24, -0.12, 0> }
  object { Basket(0.32, <0.97, 0.74, 0.24>) translate <-0.16, 0.22, 0> }
  object { Sack(0.28, <0.90, 0.88, 0.78>) translate <0.16, 0.20, 0> }
  #for (S, -1, 1, 2) Limb(<S*0.30 - 0.12, -S*0.30 - 0.12, 0>, 0.022, <S*0.27 - 0.12, -S*0.27 - 0.12, 0.62>, 0.018) #end
  object { RoofLeaf(1.0, 0.54, 0.12, <0.94, 0.60, 0.24>) rotate z*-45 translate <-0.47, 0.23, 0.60> }
  texture { Ivory } scale 0.80
}
