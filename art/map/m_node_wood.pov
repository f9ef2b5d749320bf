// make: size=320x320
#include "kit.inc"
MapFrame(1.5)
#macro Stump(R)
  union {
    cylinder { z*-0.05, z*R*1.3, R texture { Bark } } cylinder { 0, z*R*1.34, R*0.9 Plain(<0.86, 0.68, 0.42>) }
    cylinder { 0, z*R*1.36, R*0.4 Plain(<0.76, 0.56, 0.32>) }
  }
#end
union {
  Patch(1.5, Turf)
  object { LeafTree(1.75, OakGreen) translate <-0.85, -0.55, 0.03> }
  object { Conifer(1.9, PineGreen) translate <-0.05, -1.0, 0.03> }
  object { LeafTree(1.5, GrassGreen) translate <0.85, -0.75, 0.03> }
  object { Conifer(1.35, PineGreen) translate <-1.12, 0.35, 0.03> }
  object { LogPile(1.05, 0.15, 3) rotate z*-6 translate <0.12, 0.42, 0.04> }
  object { Stump(0.2) translate <-0.62, 0.62, 0.04> } object { Stump(0.16) translate <1.05, 0.15, 0.04> }
  object { Stump(0.15) translate <0.32, 1.15, 0.04> }
  union {
    cylinder { 0, z*0.75, 0.035 texture { Pick(Planks) } }
    object { Block(<-0.05, -0.03, 0.60>, <0.24, 0.03, 0.74>, 0.02, 0) texture { Steel } } rotate y*150
    translate <-0.62, 0.64, 0.92>
  }
}
