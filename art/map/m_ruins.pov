// make: size=320x320
#include "kit.inc"
#declare Stones = StoneFamily(<0.74, 0.72, 0.66>, 1)
MapFrame(1.6)
#macro Column(High)
  union {
    object { Block(<-0.2, -0.2, 0>, <0.2, 0.2, 0.12>, 0.02, 0.01) texture { Pick(Stones) } }
    #for (I, 0, floor(High/0.3) - 1)
      cylinder {
        z*(0.12 + I*0.3), z*(0.41 + I*0.3), 0.145 + Roll(-0.008, 0.008) texture { Pick(Stones) }
        translate <Roll(-0.012, 0.012), Roll(-0.012, 0.012), 0>
      }
    #end
  }
#end
union {
  Patch(1.6, Turf) Flags(<-0.9, -0.9, 0.03>, <0.7, 0.7, 0.03>, 0.28)
  // what is left of an arcade
  object { Column(1.5) translate <-0.95, -0.75, 0.05> } object { Column(1.5) translate <0.05, -0.85, 0.05> }
  object { Column(0.9) translate <0.95, -0.80, 0.05> } object { Column(1.2) translate <-0.95, 0.25, 0.05> }
  object { Column(0.6) translate <-0.85, 1.05, 0.05> }
  union { ArchStones(0.42, 0.32, 9) translate <-0.45, -0.80, 1.66> }
  object { Block(<-1.16, -0.98, 1.64>, <-0.76, -0.58, 1.76>, 0.02, 0.01) texture { Pick(Stones) } }
  object { Block(<-0.14, -1.04, 1.64>, <0.26, -0.64, 1.76>, 0.02, 0.01) texture { Pick(Stones) } }
  // a fallen column, a broken wall
  #for (I, 0, 2)
    cylinder {
      <0.10 + I*0.36, 0.62 - I*0.06, 0.17>, <0.40 + I*0.36, 0.57 - I*0.06, 0.17>, 0.145 texture { Pick(Stones) }
    }
  #end
  StoneBox(<0.75, -0.45, 0.03>, <1.1, 0.35, 0.45>) Stone(<0.34, 0.3, 0.2>, <0.92, -0.28, 0.54>, 5)
  #for (I, 0, 12) Stone(<0.2, 0.17, 0.14>*Roll(0.6, 1.3), <Roll(-0.8, 1.1), Roll(0.2, 1.15), 0.08>, Roll(0, 90)) #end
  object { Ivy(0.5, 1.2, 40) translate <-0.95, -0.60, 0.05> }
  object { Ivy(0.4, 0.9, 26) rotate z*-45 translate <-0.85, 0.36, 0.05> }
  object { Bush(0.26, OakGreen) translate <-0.35, -1.15, 0.04> }
  object { Bush(0.2, GrassGreen) translate <1.2, 0.55, 0.04> }
  object { LeafTree(1.2, OakGreen) translate <0.6, -1.12, 0.04> }
  Flowers(<-0.5, 0.95, 0.04>, <0.2, 1.3, 0.04>, 12, <0.95, 0.92, 0.85>)
}
