// make: size=512x512
#include "kit.inc"
#include "_fire.inc"
#declare Stones = StoneFamily(<0.48, 0.47, 0.53>, 0.9) #declare Pavers = PaverFamily(<0.46, 0.45, 0.50>, 0.9)
#declare Ember = texture { pigment { srgb <1.0, 0.52, 0.16> } finish { emission 0.7 diffuse 0.3 } }
Frame(0.72*W/(181.02*1.7), 0, 0.78) Daylight(false)
union {
  #for (I, 0, 3)
    cylinder { z*I*0.15, z*(I + 1)*0.15, 1.7 - I*0.27 texture { Pavers[I] } }
    #for (K, 0, 23)
      Paver(<0.18, 0.38, 0.05>, vrotate(<1.59 - I*0.27, 0, (I + 1)*0.15>, z*(K*15 + I*6)), K*15 + I*6)
    #end
  #end
  // standing stones lean inwards over the table, open to the viewer
  #for (I, 1, 5)
    union {
      object { Block(<-0.17, -0.26, 0>, <0.17, 0.26, 1.85>, 0.05, 0.05) texture { Pick(Stones) } }
      object { Block(<-0.19, -0.035, 0.75>, <-0.16, 0.035, 1.45>, 0.01, 0) texture { Ember } }
      object { Block(<-0.19, -0.13, 1.12>, <-0.16, 0.13, 1.19>, 0.01, 0) texture { Ember } } rotate y*-12
      translate x*1.12 rotate z*(I*60 + 45) translate z*0.42
    }
  #end
  Stone(<0.9, 0.9, 0.34>, <0, 0, 0.76>, 45) Stone(<1.15, 1.15, 0.16>, <0, 0, 1.0>, 45)
  lathe {
    linear_spline 6, <0.02, 0>, <0.20, 0.02>, <0.42, 0.26>, <0.46, 0.26>, <0.30, 0.04>, <0.02, 0> rotate x*90
    translate z*1.08 texture { Gold }
  }
  sphere { 0, 0.36 scale <1, 1, 0.35> translate z*1.30 texture { Ember } }
  object { Fire(1.15) translate z*1.22 }
}
