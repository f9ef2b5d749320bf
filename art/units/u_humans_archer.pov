// make: size=128x128
#include "kit.inc"
UnitFrame()
#declare Green = <0.24, 0.42, 0.20>;
union {
  Boots() Body(Cloth(Green), 0.12) Belt()
  // the quiver on the back
  union { cylinder { 0, z*0.6, 0.12 texture { Leather } } torus { 0.12, 0.03 rotate x*90 translate z*0.58 texture { Gold } } #for (I, 0, 4) #local P = <0.06*cos(I*1.3), 0.06*sin(I*1.3), 0>; cylinder { P + z*0.5, P*1.3 + z*0.82, 0.014 texture { Straw } } object { Block(<-0.045, -0.012, 0>, <0.045, 0.012, 0.16>, 0.006, 0) rotate z*I*50 translate P*1.3 + z*0.74 Plain(<0.95, 0.92, 0.84>) } #end rotate y*-20 translate <-0.26, 0.20, 0.70> }
  // the bow arm stretched ahead, the other at the string
  Limb(<0.05, -0.28, 1.02>, 0.105, <0.50, -0.30, 1.00>, 0.085) sphere { <0.60, -0.30, 1.00>, 0.105 texture { Skin } }
  Limb(<0.02, 0.32, 1.02>, 0.11, <0.06, 0.46, 0.86>, 0.095) Limb(<0.06, 0.46, 0.86>, 0.095, <0.26, 0.16, 0.98>, 0.085) sphere { <0.28, 0.10, 1.00>, 0.10 texture { Skin } }
  union {
    #for (I, 0, 11) #local A = radians(-66 + I*11); #local B = radians(-66 + (I + 1)*11); cone { <cos(A)*0.78 - 0.78, 0, sin(A)*0.92>, 0.028 + 0.03*cos(A), <cos(B)*0.78 - 0.78, 0, sin(B)*0.92>, 0.028 + 0.03*cos(B) texture { pigment { srgb <0.56, 0.32, 0.14> } finish { diffuse 0.9 } } } #end
    #for (S, -1, 1, 2) cylinder { <cos(radians(66))*0.78 - 0.78, 0, S*sin(radians(66))*0.92>, <-0.40, 0.30, 0>, 0.013 Plain(<0.95, 0.92, 0.82>) } sphere { <cos(radians(66))*0.78 - 0.78, 0, S*0.84>, 0.04 texture { Gold } } #end
    cylinder { <-0.42, 0.30, 0>, <0.20, 0, 0>, 0.02 texture { Straw } } cone { <0.18, 0, 0>, 0.06, <0.38, -0.03, 0>, 0 texture { Steel } }
    translate <0.66, -0.28, 1.0> }
  union {
    Head(Skin) Brows(<0.62, 0.36, 0.14>)
    #for (I, 0, 4) sphere { 0, 0.10 scale <0.7, 1, 1.1> rotate z*(I*25 - 50) translate vrotate(<0.28, 0, 0.21>, z*(I*24 - 48)) Hair(<0.72, 0.42, 0.17>) } #end
    // the hood
    difference { sphere { 0, 0.40 scale <1, 1, 1.04> } sphere { <0.22, 0, -0.05>, 0.355 scale <1.2, 0.93, 1> } Cloth(Green*1.12) }
    cone { <-0.16, 0, 0.26>, 0.24, <-0.48, 0, 0.36>, 0.03 Cloth(Green*1.12) }
    rotate z*HeadTurn translate z*1.46 }
  torus { 0.27, 0.11 rotate x*90 scale <1, 1.12, 0.9> translate z*1.13 Cloth(Green*1.12) } sphere { <0.30, 0.12, 1.10>, 0.06 texture { Gold } }
  Cloth(RaceColour)
  rotate z*-14
}
