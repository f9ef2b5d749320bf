// make: size=400x360
// The greatest tusks that the clan ever brought home cross over the road.
#declare Race = "orcs";
#include "kit.inc"
#include "walls.inc"
#include "../buildings/_orcs.inc"
GateFrame()
union {
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
  union {
    #for (S, -1, 1, 2)
      union {
        cone { 0, 0.34, z*1.5, 0.28 texture { Dark } }
        #for (I, 0, 11)
          #local A = I*30 + 15;
          Spike(vrotate(<0.35, 0, -0.02>, z*A), vrotate(<0.31, 0, Roll(1.62, 1.95)>, z*(A + Roll(-5, 5))),
              0.10*Roll(0.92, 1.1))
        #end
        #for (K, 0, 5)
          torus {
            0.44 - 0.012*floor(K/3), 0.025 rotate x*90 translate z*(0.34 + floor(K/3)*0.98 + mod(K, 3)*0.045)
            texture { Rope }
          }
        #end
        object { WarCloth(0.44, 0.84, WarRed) translate <S*0.06, 0.42, 1.34> }
        translate <S*1.04, -0.45, 0>
      }
      Tusk(<S*0.70, -0.17, 0.04>, <S*1.30, -0.08 + S*0.05, 1.55>, <S*-0.46, S*0.08, 2.66>, 0.135)
      torus { 0.14, 0.04 rotate x*90 rotate y*S*14 translate <S*0.78, -0.15, 0.30> texture { Rope } }
      torus { 0.14, 0.04 rotate x*90 rotate y*S*14 translate <S*0.80, -0.15, 0.38> texture { Rope } }
    #end
    Beam(<-1.1, -0.42, 1.42>, <1.1, -0.42, 1.42>, 0.20, 0.20)
    object { BeastSkull(0.56) rotate z*90 translate <0, -0.26, 1.06> }
    rotate z*-45
  }
  translate <-0.04, -0.04, 0>
}
