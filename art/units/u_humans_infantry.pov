// make: size=128x128
#include "kit.inc"
UnitFrame()
union {
  Boots() Body(Cloth(RaceColour), 0) Belt()
  union { cone { z*0.40, 0.33, z*0.50, 0.335 texture { Gold } } }
  #for (S, -1, 1, 2) sphere { 0, 0.17 scale <1, 0.9, 0.8> translate <0, S*0.33, 1.06> texture { Steel } } #end
  // the sword arm, away from the viewer and raised
  Limb(<0.02, -0.34, 1.0>, 0.11, <0.25, -0.50, 0.88>, 0.10) sphere { <0.32, -0.54, 0.92>, 0.12 texture { Leather } }
  object { Sword(1.12) scale <1.5, 2.2, 1> rotate z*48 rotate y*10 translate <0.30, -0.55, 0.78> }
  // the shield arm
  union { sphere { 0, 0.40 scale <0.26, 0.92, 1.14> Cloth(RaceColour) } torus { 0.39, 0.048 rotate z*90 scale <1, 0.92, 1.14> texture { Gold } } object { Block(<0.0, -0.055, -0.38>, <0.115, 0.055, 0.38>, 0.01, 0) texture { Gold } } object { Block(<0.0, -0.30, -0.04>, <0.115, 0.30, 0.07>, 0.01, 0) texture { Gold } } sphere { x*0.10, 0.085 texture { Gold } } rotate z*42 translate <0.26, 0.40, 0.70> }
  union {
    Head(Skin) Brows(<0.40, 0.22, 0.10>)
    sphere { 0, 0.21 scale <0.65, 1.12, 0.62> translate <0.20, 0, -0.20> Hair(<0.46, 0.26, 0.12>) }
    intersection { sphere { 0, 0.385 } union { plane { -z, -0.12 } plane { x, -0.02 } } plane { -z, 0.20 } texture { Steel } }
    torus { 0.372, 0.035 rotate x*90 translate z*0.13 texture { Gold } } object { Block(<0.33, -0.035, -0.05>, <0.40, 0.035, 0.16>, 0.01, 0) texture { Gold } }
    #for (I, 0, 8) sphere { 0, 0.085 scale <1.1, 0.6, 1.2> rotate y*(I*14 - 20) translate <0.10*cos(I*0.35) - I*0.058 + 0.05, 0, 0.46 + 0.05*sin(I*0.5) - I*I*0.006> Cloth(<0.76, 0.17, 0.14>) } #end
    rotate z*HeadTurn translate z*1.46 }
  texture { Mail }
  rotate z*-14
}
