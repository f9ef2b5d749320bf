// make: size=128x128
#include "kit.inc"
UnitFrame()
#declare White = <0.90, 0.88, 0.84>; #declare Robe = <0.20, 0.27, 0.66>;
union {
  Body(Cloth(Robe), 0.95) Belt() torus { 0.43, 0.045 rotate x*90 translate z*0.08 texture { Gold } }
  #for (I, 0, 4) object { Block(<0, -0.045, 0>, <0.03, 0.045, 0.62>, 0.006, 0) texture { Gold } rotate y*-10 translate <0.41, 0, 0.08> } #end
  // the staff in the far hand, a spell in the near one
  Limb(<0.02, -0.30, 1.02>, 0.12, <0.32, -0.46, 0.84>, 0.13) sphere { <0.42, -0.50, 0.86>, 0.105 texture { Skin } }
  union { cone { 0, 0.035, z*1.42, 0.048 texture { Pick(Timbers) } } #for (I, 0, 3) cone { vrotate(<0.05, 0, 1.38>, z*I*90), 0.04, vrotate(<0.13, 0, 1.58>, z*I*90), 0.02 texture { Gold } } #end
    sphere { z*1.60, 0.155 texture { pigment { srgb <0.45, 0.85, 1.0> } finish { emission 0.55 diffuse 0.5 specular 0.8 roughness 0.02 } } } rotate y*4 translate <0.46, -0.54, 0.02> }
  Limb(<0.02, 0.30, 1.02>, 0.12, <0.22, 0.50, 0.80>, 0.14) sphere { <0.32, 0.52, 0.82>, 0.10 texture { Skin } }
  union {
    Head(Skin) Brows(White)
    sphere { 0, 0.24 scale <0.62, 1.08, 0.8> translate <0.19, 0, -0.22> Hair(White) } cone { <0.22, 0, -0.26>, 0.20, <0.27, 0, -0.74>, 0.03 Hair(White) } #for (S, -1, 1, 2) sphere { 0, 0.085 scale <0.6, 1.3, 0.6> rotate x*S*-18 translate <0.33, S*0.09, -0.125> Hair(White*1.05) } #end
    sphere { 0, 0.34 scale <0.9, 1.02, 1> translate <-0.07, 0, -0.06> Hair(White) }
    // the hat
    cylinder { z*0.17, z*0.21, 0.52 Cloth(Robe) } torus { 0.52, 0.028 rotate x*90 translate z*0.19 texture { Gold } } cone { z*0.2, 0.34, <-0.06, 0, 0.52>, 0.17 Cloth(Robe) } sphere { <-0.06, 0, 0.52>, 0.17 Cloth(Robe) } cone { <-0.06, 0, 0.54>, 0.165, <-0.30, 0.02, 0.72>, 0.03 Cloth(Robe) }
    cone { z*0.21, 0.35, <-0.016, 0, 0.29>, 0.305 texture { Gold } }
    rotate z*HeadTurn translate z*1.34 }
  Cloth(Robe*1.12)
  rotate z*-14 scale 0.95 translate <-0.2, -0.2, 0>
}
