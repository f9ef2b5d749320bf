// make: size=512x640
// Why climb down to look who is coming? The glass shows him three days before he arrives.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// A telescope along x, 2 long, the middle of its tube at the origin
#macro Telescope()
  union {
    cylinder { x*-1.0, x*-0.42, 0.15 } cylinder { x*-0.46, x*0.22, 0.215 } cone { x*0.18, 0.275, x*1.0, 0.33 }
    #for (I, 0, 5)
      #local X = array[6] { -1.0, -0.74, -0.43, -0.10, 0.20, 0.97 };
      #local R = array[6] { 0.16, 0.15, 0.22, 0.215, 0.285, 0.335 };
      torus { R[I], 0.035 rotate z*90 translate x*X[I] }
    #end
    cylinder {
      x*0.99, x*1.015, 0.30
      texture { pigment { srgb <0.50, 0.82, 0.92> } finish { diffuse 0.6 emission 0.25 specular 0.9 roughness 0.01 } }
    }
    texture { BronzePlate }
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 46)
  #declare PillarWide = 0;
  Cliffs(0.55, 0.55, 0.15, -1.9, 0.03, 0.55, 0)
  #declare PillarWide = 0.2;
  Keep(<-1.0, -1.0, 0.55>, <0.16, 0.16, 1.72>, 0)
  Keep(<-1.18, -1.18, 1.75>, <0.34, 0.34, 2.05>, 0.14)
  object { Portal(0.40, 0.52) translate <-0.52, 0.18, 0.63> }
  #for (I, 0, 3) Hewn(<-0.82, 0.4, 0.03>, <-0.22, 1.08 - I*0.14, 0.15 + I*0.135>) #end
  object { ClanCloth(0.34, 0.62, RaceColour) OnRight(<0.18, -0.42, 1.62>) }
  object { Light(0.12, 0.22) OnRight(<0.16, -0.42, 0.72>) }
  #for (S, -1, 1, 2) object { Light(0.10, 0.20) translate <-0.42 + S*0.30, 0.16, 1.42> } #end
  // the glass turns on a wheel
  #local P = <-0.42, -0.42, 2.08>;
  union {
    cylinder { 0, z*0.16, 0.42 texture { Carved[1] } } object { Gear(0.40, 16) rotate x*90 translate z*0.20 }
    #for (S, -1, 1, 2) Beam(<0, S*0.30, 0.2>, <0, S*0.28, 0.86>, 0.14, 0.09) #end rotate z*-52 translate P
  }
  object { Telescope() rotate y*-20 scale 1.12 rotate z*-52 translate <P.x, P.y, TopHeight(P.x, P.y) - 0.92> }
  object { Hearth(0.17) translate <0.85, 0.85, 0.03> } object { Crate(0.26) translate <1.06, 0.10, 0.03> }
  object { Barrel(0.26) translate <1.04, -0.28, 0.03> }
  object { Rack(0.5, 4) rotate z*-45 translate <-0.92, 1.0, 0.03> }
}
