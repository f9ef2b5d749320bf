// make: size=400x360
// Whoever comes in passes under the beard of the first king.
#declare Race = "dwarves";
#include "kit.inc"
#include "walls.inc"
#include "../buildings/_dwarves.inc"
GateFrame()
#declare PillarWide = 0.20;
union {
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
  union {
    #for (S, -1, 1, 2)
      union {
        Hewn(<-0.42, -0.9, 0>, <0.42, 0.05, 0.24>) object { Keep(<-0.36, -0.84, 0.2>, <0.36, -0.02, 1.76>, 0.16) }
        object { RuneBand(0.56, 0.17) translate <0, -0.01, 1.60> }
        object { ClanCloth(0.40, 0.84, RaceColour) translate <0, 0.0, 1.42> }
        object { Torch() scale 1.5 translate <-S*0.30, 0.12, 0.86> }
        translate <S*0.98, 0, 0>
      }
    #end
    // the lintel, and the grate that comes down from it
    object { Keep(<-0.66, -0.74, 1.22>, <0.66, -0.14, 1.86>, 0) }
    #for (I, 0, 7)
      box { <-0.56 + I*0.16 - 0.02, -0.45, 0.96>, <-0.56 + I*0.16 + 0.02, -0.41, 1.24> texture { BronzePlate } }
    #end
    box { <-0.6, -0.46, 1.06>, <0.6, -0.40, 1.11> texture { BronzePlate } }
    object { Visage(0.94) translate <0, -0.10, 1.02> }
    rotate z*-45
  }
}
