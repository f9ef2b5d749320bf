// make: size=512x512
#include "kit.inc"
#declare Stones = StoneFamily(<0.86, 0.83, 0.76>, 0.8) #declare Pavers = PaverFamily(<0.84, 0.81, 0.74>, 0.8)
// Its round base has its middle on row 0.78: a ring is drawn around it.
Frame(0.72*W/(181.02*1.7), 0, 0.78) Daylight(false)
union {
  #for (I, 0, 2)
    cylinder { z*I*0.14, z*(I + 1)*0.14, 1.7 - I*0.24 texture { Pavers[I*2] } }
    #for (K, 0, 25)
      Paver(<0.16, 0.36, 0.05>, vrotate(<1.60 - I*0.24, 0, (I + 1)*0.14>, z*(K*13.85 + I*5)), K*13.85 + I*5)
    #end
  #end
  #for (I, 0, 7)
    union {
      cylinder { z*0.42, z*1.75, 0.105 texture { Stones[mod(I, 3)] } } Stone(<0.30, 0.30, 0.12>, z*0.46, 0)
      Stone(<0.30, 0.30, 0.12>, z*1.76, 0) translate vrotate(<0.98, 0, 0>, z*(I*45 + 22.5))
    }
  #end
  torus { 0.98, 0.13 rotate x*90 scale <1, 1, 0.9> translate z*1.90 texture { Stones[1] } }
  #declare Dome = texture { pigment { srgb <0.90, 0.68, 0.28> } finish { diffuse 0.85 specular 0.5 roughness 0.05 } }
  difference { sphere { 0, 1.06 scale <1, 1, 0.72> translate z*1.98 } plane { z, 1.98 } texture { Dome } }
  #for (I, 0, 7)
    torus {
      1.065, 0.022 rotate x*90 rotate x*90 scale <1, 1, 0.72> rotate z*I*22.5 translate z*1.98 texture { Stones[1] }
    }
  #end
  cone { z*2.70, 0.12, z*2.98, 0.04 texture { Gold } } sphere { z*3.04, 0.11 texture { Gold } }
  // the holy light inside
  cylinder { z*0.42, z*0.75, 0.26 texture { Stones[1] } } object { Crystal(0.85, <1.0, 0.90, 0.52>) translate z*0.75 }
  #for (I, 0, 15) #local A = I*22.5; Tuft(vrotate(<1.66, 0, 0>, z*A), 0.16) #end
}
