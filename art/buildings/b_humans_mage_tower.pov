// make: size=512x704
#include "kit.inc"
BuildingFrame()
#declare Tip = TopHeight(-0.12, -0.12);
#declare Violet = TileFamily(<0.36, 0.29, 0.57>, 1.3);
#declare Arcane = <0.36, 0.72, 0.98>;
#declare Glow = texture {
  pigment { gradient z color_map { [0 srgb <0.25, 0.60, 0.95>] [1 srgb <0.66, 0.92, 1.0>] } scale 0.4 }
  finish { emission 0.6 diffuse 0.3 }
}
union {
  Plot(1.38, Turf) Rim(1.38, 44)
  #for (I, 0, 22)
    #local A = I*2.4; #local R = 0.98 + 0.1*sin(I*7);
    Stone(<0.24, 0.2, 0.05>, <-0.12 + cos(A)*R, -0.12 + sin(A)*R, 0.04>, Roll(0, 90))
  #end
  #for (I, 0, 5) Stone(<0.34, 0.15, 0.05>, <-0.12 + Roll(-0.03, 0.03), 0.72 + I*0.13, 0.04>, Roll(-5, 5)) #end
  union {
    Drum(0.78, 0.56, 0.03, 1.2) Drum(0.55, 0.47, 1.2, 2.2)
    #for (I, 0, 1) torus { 0.60 - I*0.09, 0.05 rotate x*90 translate z*(1.2 + I*0.72) texture { Pick(Stones) } } #end
    // the wide chamber under the roof, on corbels
    #for (I, 0, 15)
      object { Block(<0.40, -0.05, 2.06>, <0.68, 0.05, 2.28>, 0.02, 0.01) texture { Pick(Timbers) } rotate z*I*22.5 }
    #end
    cylinder { z*2.26, z*2.36, 0.74 texture { Pick(Timbers) } } cylinder { z*2.3, z*2.9, 0.64 texture { Plaster } }
    #for (I, 0, 9) Beam(vrotate(<0.65, 0, 2.34>, z*I*36), vrotate(<0.65, 0, 2.9>, z*I*36), 0.07, 0.07) #end
    torus { 0.65, 0.035 rotate x*90 translate z*2.86 texture { Pick(Timbers) } }
    #for (I, 0, 4) object { ArchWindow(0.085, 0.22) translate y*0.645 rotate z*(-90 + 18 + I*36) translate z*2.46 } #end
    Cover(SlateTile, Violet, 0.15, 0.14) Spire(0.90, 2.84, Tip - 2.92)
    cone { z*(Tip - 0.32), 0.07, z*(Tip - 0.08), 0.03 texture { Gold } }
    sphere { z*(Tip - 0.07), 0.065 texture { Gold } }
    object { ArchWindow(0.08, 0.24) translate y*0.60 rotate z*-16 translate z*1.42 }
    object { ArchWindow(0.08, 0.24) translate y*0.55 rotate z*-62 translate z*1.66 }
    object { Door(0.36, 0.56) translate <0, 0.76, 0.05> }
    object { Ivy(0.55, 1.3, 60) translate y*0.70 rotate z*-66 translate z*0.03 }
    translate <-0.12, -0.12, 0> }
  // a side turret
  union {
    Drum(0.10, 0.27, 0.95, 1.35) Drum(0.27, 0.27, 1.35, 1.85)
    object { ArchWindow(0.06, 0.17) translate y*0.27 rotate z*-45 translate z*1.5 } Spire(0.40, 1.82, 0.78)
    sphere { z*2.56, 0.045 texture { Gold } } translate <0.46, -0.52, 0>
  }
  // crystals grow where the magic drips
  #for (I, 0, 6)
    #local A = array[7] {
      <0.98, 0.55, 0.5>, <1.12, 0.66, 0.32>, <0.86, 0.72, 0.3>, <-0.98, 0.72, 0.46>, <-0.86, 0.86, 0.28>,
          <-1.14, 0.64, 0.26>, <1.06, 0.42, 0.24>
    };
    object {
      Crystal(A[I].z, Arcane*(I > 4 ? <1.3, 0.7, 1> : <1, 1, 1>)) rotate <Roll(-14, 14), Roll(-14, 14), Roll(0, 60)>
      translate <A[I].x, A[I].y, 0.0>
    }
    #end
  // a reading place
  object { Block(<0.3, 0.98, 0.03>, <0.6, 1.16, 0.22>, 0.02, 0) texture { Pick(Planks) } }
  object { Block(<0.36, 1.0, 0.22>, <0.54, 1.12, 0.26>, 0.006, 0) Plain(<0.60, 0.18, 0.18>) }
  object { Block(<0.38, 1.02, 0.26>, <0.55, 1.13, 0.295>, 0.006, 0) Plain(RaceColour) }
  object { Lantern(0.6) translate <-0.55, 0.9, 0.03> } object { Conifer(0.62, PineGreen) translate <1.1, -0.35, 0.03> }
  object { Bush(0.17, OakGreen) translate <-1.1, 0.2, 0.03> }
  object { Bush(0.13, AutumnRed) translate <1.08, -0.9, 0.03> }
}
