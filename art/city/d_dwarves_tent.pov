// make: size=200x240 cut=stand
// Leather over hoops of bronze
#declare Race = "dwarves";
#include "kit.inc"
#include "../buildings/_dwarves.inc"
StandingFrame(2, 0.37) Daylight(true)
union {
  intersection {
    cylinder { x*-0.46, x*0.46, 0.38 } plane { -z, 0 } cylinder { x*-0.4, x, 0.35 inverse } scale <1, 1, 1.35>
    Cloth(<0.62, 0.40, 0.25>)
  }
  intersection { cylinder { x*0.30, x*0.34, 0.36 } plane { -z, 0 } scale <1, 1, 1.35> texture { Dark } }
  #for (I, -1, 1)
    intersection {
      cylinder { x*(I*0.44 - 0.028), x*(I*0.44 + 0.028), 0.405 } cylinder { x*-1, x, 0.35 inverse } plane { -z, 0 }
      scale <1, 1, 1.35> texture { BronzePlate }
    }
  #end
  #for (I, -1, 1, 2) object { ClanShield(0.135, RaceColour) rotate x*22 translate <I*0.22, 0.34, 0.27> } #end
  #for (I, 0, 4) Hewn(<-0.50 + I*0.21, 0.38, 0>, <-0.34 + I*0.21, 0.48, 0.09>) #end
  scale 0.76
}
