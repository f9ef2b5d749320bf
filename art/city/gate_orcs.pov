// make: size=400x360
#declare Race = "orcs";
#include "kit.inc"
#include "walls.inc"
#include "orcs.inc"
GateFrame()
#declare Tusk = texture { pigment { srgb <0.92, 0.87, 0.74> } finish { diffuse 0.9 } }
#declare Red = TileFamily(<0.50, 0.18, 0.14>, 1.3);
union {
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
  union {
    #for (S, -1, 1, 2) union {
      #for (I, 0, 12)
        cylinder {
          vrotate(<0.33, 0, 0>, z*(I*27.7)), vrotate(<0.30, 0, 1.85 + 0.1*mod(I, 2)>, z*(I*27.7)), 0.085
          texture { Pick(Timbers) }
        }
        cone {
          vrotate(<0.30, 0, 1.85 + 0.1*mod(I, 2)>, z*(I*27.7)), 0.085,
              vrotate(<0.30, 0, 2.12 + 0.1*mod(I, 2)>, z*(I*27.7)), 0.005
          texture { Pick(Timbers) }
        }
      #end
      #for (K, 0, 2) torus { 0.37, 0.035 rotate x*90 translate z*(0.35 + K*0.62) texture { Iron } } #end
      object { WarCloth(0.34, 0.86, WarRed) translate <0, 0.40, 1.56> } translate <S*1.02, -0.45, 0> } #end
    // a beam with a great horned skull, tusks on both sides of the road
    Beam(<-1.1, -0.42, 1.62>, <1.1, -0.42, 1.62>, 0.24, 0.24) Beam(<-1.0, -0.42, 1.36>, <1.0, -0.42, 1.36>, 0.14, 0.14)
    #for (I, 0, 8)
      cone {
        <-0.56 + I*0.14, -0.40, 1.32>, 0.05, <-0.56 + I*0.14, -0.38, 1.06 + 0.06*mod(I, 2)>, 0.005 texture { Tusk }
      }
    #end
    object { Skull(0.66) rotate z*90 translate <0, -0.26, 1.46> }
    #for (S, -1, 1, 2)
      union {
        Limb(<S*0.28, -0.28, 1.92>, 0.10, <S*0.62, -0.26, 2.02>, 0.075)
        cone { <S*0.62, -0.26, 2.02>, 0.075, <S*0.80, -0.24, 2.45>, 0.005 } texture { Tusk }
      }
      union {
        Limb(<S*0.72, -0.16, 0>, 0.13, <S*0.78, -0.14, 0.62>, 0.10)
        cone { <S*0.78, -0.14, 0.62>, 0.10, <S*0.58, -0.12, 1.22>, 0.005 } texture { Tusk }
      }
      #end
    rotate z*-45 }
  translate <-0.04, -0.04, 0>
}
