// make: size=384x384
#include "kit.inc"
#declare Ochre = texture {
  pigment {
    gradient z turbulence 0.15 color_map {
      [0 srgb <0.72, 0.46, 0.27>] [0.3 srgb <0.80, 0.57, 0.35>] [0.55 srgb <0.66, 0.40, 0.24>] [0.8 srgb <0.84, 0.62,
          0.40>] [1 srgb <0.72, 0.46, 0.27>]
    }
    scale 0.34
  }
  normal { granite 0.25 scale 0.4 } finish { diffuse 0.9 }
}
Frame(1.75, 0, 0.70) Daylight(true)
union {
  // table rocks in steps
  #local T = array[6] {
    <0, -0.05, 1.15>, <-0.42, 0.20, 0.72>, <0.40, 0.18, 0.62>, <0.30, -0.45, 0.85>, <-0.45, -0.40, 0.80>,
        <0.05, 0.55, 0.36>
  };
  #for (I, 0, 5)
    object { Hill(3, 0.22, I*3 + 2) scale <0.46, 0.46, T[I].z> translate <T[I].x, T[I].y, 0> texture { Ochre } }
  #end
  #for (I, 0, 13)
    #local A = radians(I*26 + Roll(-8, 8));
    object {
      Boulders[mod(I, 5)] scale Roll(0.07, 0.14) translate <cos(A), sin(A), 0.03>*Roll(0.76, 0.90) texture { Ochre }
    }
  #end
}
