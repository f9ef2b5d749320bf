// make: size=320x320
#include "kit.inc"
#declare Water = texture {
  pigment {
    cylindrical color_map { [0 srgb <0.12, 0.40, 0.84>] [0.5 srgb <0.24, 0.66, 0.97>] [1 srgb <0.72, 0.97, 1.0>] }
    rotate x*90 scale 0.95
  }
  finish { emission 0.35 diffuse 0.6 specular 0.5 roughness 0.02 }
}
MapFrame(1.5)
union {
  Patch(1.5, Turf)
  cylinder { z*0.03, z*0.14, 0.92 texture { Water } }
  #for (I, 0, 17)
    #local A = I*20 + Roll(-4, 4); Boulder(<0.42, 0.36, 0.34>*Roll(0.8, 1.3), vrotate(<0.98, 0, 0.08>, z*A), Rocks)
  #end
  #for (I, 0, 7)
    #local C = array[8] {
      <-0.62, -0.62, 1.35>, <-0.25, -0.82, 0.85>, <-0.86, -0.26, 0.95>, <0.75, -0.62, 0.8>, <-0.66, 0.76, 0.7>,
          <0.98, -0.36, 0.5>, <-0.92, 0.5, 0.42>, <-0.05, -1.05, 0.5>
    };
    object {
      Crystal(C[I].z, <0.36, 0.72, 1.0>*(1 - mod(I, 3)*0.08)) rotate <C[I].y*14, -C[I].x*14, I*25>
      translate <C[I].x, C[I].y, 0.02>
    }
    #end
  // a small fountain in the middle
  #for (I, 0, 2) Boulder(<0.4, 0.4, 0.34>*(1 - I*0.2), <-0.05 + I*0.02, -0.05, 0.16 + I*0.16>, Rocks) #end
  sphere { <0, 0, 0.60>, 0.13 texture { Water } }
  Flowers(<0.9, 0.5, 0.04>, <1.2, 0.8, 0.04>, 9, <0.75, 0.72, 0.98>)
  Flowers(<0.3, 1.1, 0.04>, <0.7, 1.3, 0.04>, 9, <0.95, 0.92, 0.98>)
}
