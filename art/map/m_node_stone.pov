// make: size=320x320
#include "kit.inc"
#include "_mountain.inc"
MapFrame(1.5)
#declare Quarry = function(x, y) {
  max(-1, Slab(-0.55, -0.55, 0.28, 1.62), Slab(0.28, -0.85, 0.21, 1.08), Slab(-0.98, 0.12, 0.18, 0.82),
      Slab(0.86, -0.58, 0.14, 0.46), Slab(-0.14, -0.14, 0.15, 0.50), Slab(-0.64, 0.72, 0.09, 0.22))
}
union {
  Patch(1.5, Earth)
  Massif(Quarry, 1.5, 9, BeddedRock(<0.50, 0.48, 0.47>, <0.72, 0.69, 0.64>), Cloudy(<0.82, 0.79, 0.72>, 0.2))
  #for (I, 0, 3)
    object {
      Block(<0, 0, 0>, <0.40, 0.34, 0.28>, 0.025, 0.008) texture { Pick(Stones) }
      translate <0.22 + mod(I, 2)*0.42, 0.35 + floor(I/2)*0.36, 0.04>
    }
  #end
  object {
    Block(<0, 0, 0>, <0.40, 0.34, 0.28>, 0.025, 0.008) texture { Pick(Stones) } rotate z*8 translate <0.42, 0.5, 0.33>
  }
  union {
    object { Block(<-0.04, -0.035, 0>, <0.04, 0.035, 0.95>, 0.01, 0) texture { Pick(Planks) } }
    object { Block(<-0.36, -0.04, 0.86>, <0.36, 0.04, 0.96>, 0.03, 0) texture { Steel } } rotate y*-22 rotate z*-30
    translate <-0.32, 0.55, 0.03>
  }
}
