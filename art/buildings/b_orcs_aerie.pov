// make: size=512x588
// On leaning rocks a nest of trunks and bones, and in it a wyvern
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Cliffs = PaverFamily(<0.62, 0.44, 0.34>, 1.3)
#declare Q = <-0.30, -0.30, 0>; #declare Rise = 1.16;
union {
  Camp(1.38, Trodden)
  #for (I, 0, 11)
    #local A = I*30 + Roll(-8, 8); #local D = vrotate(x, z*A); #local High = Roll(0.62, 1.15);
    object {
      Boulders[mod(I, 5)] scale <0.26, 0.30, High> rotate y*Roll(4, 12) rotate z*A translate Q + D*0.46 + z*High*0.42
      texture { Pick(Cliffs) }
    }
  #end
  object { Boulders[2] scale <0.62, 0.62, 0.95> translate Q + z*0.55 texture { Cliffs[3] } }
  #for (I, 0, 6) #local A = I*52 + 10; Boulder(Roll(0.28, 0.46), Q + vrotate(<0.86, 0, 0.1>, z*A), Cliffs) #end
  // the nest
  #for (I, 0, 95)
    #local A = Roll(0, 360); #local D = vrotate(<Roll(0.54, 0.76), 0, Rise + Roll(-0.10, 0.20)>, z*A);
    #local E = vrotate(<Roll(-0.16, 0.22), Roll(0.30, 0.46)*(rand(Dice) < 0.5 ? 1 : -1), Roll(-0.10, 0.14)>, z*A);
    cone {
      Q + D - E, Roll(0.024, 0.042), Q + D + E,
      0.012 #if (mod(I, 7) = 0) texture { Ivory } #else texture { Pick(Timbers) } #end
    }
  #end
  cylinder { Q + z*(Rise - 0.14), Q + z*(Rise + 0.02), 0.62 texture { Straw } }
  #for (I, 0, 2)
    sphere {
      0,
      0.13 scale <1, 1, 1.35> rotate x*(I*20 - 20) translate Q + vrotate(<0.42, 0, Rise + 0.14>, z*(18 + I*36))
      Cloudy(<0.62, 0.82, 0.70>, 0)
    }
  #end
  object { Wyvern() scale 0.96 rotate z*14 translate Q + z*(Rise + 0.42) }
  // a ladder for the brave, meat for the hungry
  object { Ladder(<0.86, 0.62, 0.03>, <0.28, 0.16, Rise + 0.05>, 0.2) }
  Beam(<-1.10, 0.98, 0>, <-1.10, 0.98, 0.62>, 0.06, 0.06) Beam(<-0.40, 1.12, 0>, <-0.40, 1.12, 0.62>, 0.06, 0.06)
  Beam(<-1.16, 0.97, 0.60>, <-0.34, 1.13, 0.60>, 0.05, 0.05)
  #for (I, 0, 2)
    union {
      sphere { 0, 1 scale <0.09, 0.07, 0.17> Plain(<0.74, 0.26, 0.20>) }
      cylinder { z*0.12, z*0.26, 0.02 texture { Ivory } } translate <-0.95 + I*0.20, 1.01 + I*0.04, 0.34>
    }
  #end
  union { Bones(0.28, 16) translate <0.45, 1.0, 0.03> } object { Skull(0.22) rotate z*40 translate <0.72, 1.08, 0.03> }
  object { WarBanner(1.15, WarRed) translate <1.08, -0.62, 0.03> }
  object { WarDrum(0.36, Ochre) translate <1.12, 0.12, 0.03> }
}
