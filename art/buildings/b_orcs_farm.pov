// make: size=512x384
// A sty: pigs in the mud, a yurt for those who feed them
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#macro Pig(S, Coat)
  union {
    union {
      sphere { 0, 0.30 scale <1.42, 0.98, 0.96> translate z*0.36 } sphere { <0.36, 0, 0.40>, 0.225 }
      Limb(<0.50, 0, 0.37>, 0.12, <0.62, 0, 0.35>, 0.095)
      #for (K, -1, 1, 2)
        cone { <0.40, K*0.13, 0.56>, 0.085, <0.52, K*0.22, 0.66>, 0.01 }
        #for (I, -1, 1, 2) cone { <I*0.22, K*0.15, 0.2>, 0.085, <I*0.22, K*0.15, 0>, 0.06 } #end
      #end
      torus { 0.05, 0.02 rotate x*60 translate <-0.44, 0, 0.46> }
      texture {
        pigment {
          bozo turbulence 0.3 color_map { [0.62 srgb Coat] [0.66 srgb Coat*<0.45, 0.36, 0.32>] } scale 0.32
          translate Roll(0, 9)
        }
        finish { diffuse 0.9 specular 0.1 roughness 0.08 }
      }
    }
    cylinder { <0.68, 0, 0.35>, <0.725, 0, 0.35>, 0.10 Plain(Coat*<1.05, 0.82, 0.82>) }
    #for (K, -1, 1, 2)
      sphere { <0.727, K*0.038, 0.36>, 0.022 texture { Dark } } sphere { <0.53, K*0.125, 0.48>, 0.03 texture { Dark } }
      cone { <0.58, K*0.10, 0.30>, 0.025, <0.66, K*0.15, 0.43>, 0.004 texture { Ivory } }
    #end
    sphere { 0, 0.31 scale <1.40, 0.96, 0.45> translate z*0.24 texture { Mud } } scale S
  }
#end
#declare Pink = <0.96, 0.64, 0.58>;
union {
  Camp(1.38, Trodden)
  #declare P = Seen(0.68, 0.225, -0.72);
  object { Yurt(0.72, 0.40, P.z - 0.16, 38, OchreHides, WarRed) translate <P.x, P.y, 0.03> }
  cylinder { P - z*0.2, P + z*0.02, 0.085 texture { Leather } }
  torus { 0.085, 0.025 rotate x*90 translate P + z*0.01 texture { Rope } }
  Puddle(<-0.45, 0.40, 0>, 0.78, 0.72, Mud) Puddle(<0.30, 0.72, 0>, 0.5, 0.42, Mud)
  object { Pig(0.86, Pink) rotate z*28 translate <-0.62, 0.34, 0.03> }
  object { Pig(0.70, <0.90, 0.54, 0.46>) rotate z*-20 translate <0.12, 0.44, 0.02> }
  object { Pig(0.62, Pink) rotate z*75 translate <-0.14, 0.92, 0.0> }
  #for (I, 0, 2)
    object { Pig(0.30, Pink*1.02) rotate z*(I*50 - 20) translate <-0.95 + I*0.16, 0.92 - mod(I, 2)*0.12, 0.03> }
  #end
  Palisade(<-1.26, -0.28, 0.03>, <-1.26, 1.2, 0.03>, 0.34, 0.05)
  Palisade(<-1.2, 1.24, 0.03>, <0.62, 1.24, 0.03>, 0.30, 0.05)
  Palisade(<0.70, 1.18, 0.03>, <0.74, 0.42, 0.03>, 0.32, 0.05)
  object { Totem(TopHeight(-1.15, -0.55), 50) translate <-1.15, -0.55, 0> }
  object { WarDrum(0.3, WarRed) translate <1.06, 0.2, 0.03> } Bones(0.12, 0)
}
