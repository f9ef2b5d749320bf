// make: size=512x448
#include "kit.inc"
BuildingFrame()
#declare Rocks = PaverFamily(<0.60, 0.55, 0.50>, 1.0)
#declare Peak = TopHeight(-0.42, -0.42);
#macro Ore(P, S)
  object {
    Boulders[floor(Roll(0, 4.99))] scale S rotate <Roll(0, 90), Roll(0, 90), 0> translate P
    #if (rand(Dice) < 0.6) texture { Gold } #else texture { Pick(Rocks) } #end
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 30)
  // the hill, rock below and grass above
  object { Hill(1.3, 0.36, 3) scale <0.98, 0.98, Peak*0.955> Land(Turf, Rocks[3]) translate <-0.36, -0.36, 0> }
  #for (I, 0, 15)
    #local A = radians(-50 + I*13 + Roll(-5, 5)); #local R = Roll(0.78, 0.95); #local S = Roll(0.22, 0.42);
    #if (abs(-0.36 + cos(A)*R - 0.02) > 0.40 | sin(A) < 0.5)
      Boulder(S*<1.2, 1.2, 1.3>, <min(1.1, -0.36 + cos(A)*R), min(0.9, -0.36 + sin(A)*R), S*0.4>, Rocks)
    #end
    #end
  #for (I, 0, 5)
    #local A = radians(-30 + I*28);
    Boulder(<0.36, 0.36, 0.4>*Roll(0.8, 1.2), <-0.36 + cos(A)*0.72, -0.36 + sin(A)*0.72, Peak*Roll(0.45, 0.6)>, Rocks)
  #end
  object { Conifer(0.62, PineGreen) translate <-0.92, -0.1, Peak*0.50> }
  object { Conifer(0.5, PineGreen) translate <0.15, -0.75, Peak*0.56> }
  object { Bush(0.15, OakGreen) translate <-0.1, -0.1, Peak*0.78> }
  Tufts(<-0.8, -0.8, Peak*0.80>, <0.1, 0.1, Peak*0.82>, 16, 0.12)
  // the gallery
  box { <-0.33, -0.3, 0.03>, <0.29, 0.58, 0.70> texture { Dark } }
  #for (K, 0, 1)
    #for (S, -1, 1, 2) Beam(<-0.02 + S*0.33, 0.64 - K*0.3, 0.03>, <-0.02 + S*0.29, 0.64 - K*0.3, 0.74>, 0.13, 0.13) #end
    Beam(<-0.50, 0.65 - K*0.3, 0.78>, <0.46, 0.65 - K*0.3, 0.78>, 0.14, 0.14)
  #end
  #for (I, 0, 4) Bar(<-0.42 + I*0.2, 0.20, 0.90>, <-0.42 + I*0.2, 0.76, 0.86>, 0.19, 0.05, Planks) #end
  union {
    object { Block(<-0.04, -0.015, -0.3>, <0.04, 0.015, 0.3>, 0.01, 0) texture { Pick(Planks) } }
    object { Block(<-0.2, -0.025, 0.22>, <0.2, 0.025, 0.3>, 0.02, 0) texture { Steel } } rotate y*45 scale 0.62
    translate <-0.02, 0.75, 0.80>
  }
  union {
    object { Block(<-0.04, -0.015, -0.3>, <0.04, 0.015, 0.3>, 0.01, 0) texture { Pick(Planks) } }
    object { Block(<-0.2, -0.025, 0.22>, <0.2, 0.025, 0.3>, 0.02, 0) texture { Steel } } rotate y*-45 scale 0.62
    translate <-0.02, 0.77, 0.80>
  }
  // rails that turn to the left, a full cart beside the entrance
  #for (I, 0, 5) Bar(<-0.22, 0.60 + I*0.13, 0.045>, <0.18, 0.60 + I*0.13, 0.045>, 0.06, 0.03, Timbers) #end
  #for (S, -1, 1, 2)
    box { <-0.02 + S*0.12 - 0.014, 0.3, 0.05>, <-0.02 + S*0.12 + 0.014, 1.32, 0.085> texture { Iron } }
  #end
  union {
    object { Block(<-0.19, -0.24, 0.1>, <0.19, 0.24, 0.36>, 0.02, 0.01) texture { Pick(Planks) } }
    #for (I, 0, 1) box { <-0.2, -0.2 + I*0.3, 0.09>, <0.2, -0.1 + I*0.3, 0.37> texture { Iron } } #end
    #for (S, -1, 1, 2)
      #for (I, -1, 1, 2) object { Wheel(0.075) rotate z*90 translate <S*0.14, I*0.14, 0.085> } #end
    #end
    #for (I, 0, 16)
      object {
        Boulders[mod(I, 5)] scale Roll(0.06, 0.085)
        translate <Roll(-0.12, 0.12), Roll(-0.17, 0.17), 0.38 + Roll(0, 0.05)> texture { Gold }
      }
    #end
    rotate z*78 translate <-0.86, 0.98, 0.03> }
  // the smelter with its tall chimney
  #local Top = Seen(0.62, 0.20, 0.02);
  StoneBox(<0.46, -0.26, 0.03>, <1.08, 0.32, 0.62>) Stone(<0.70, 0.66, 0.08>, <0.77, 0.03, 0.65>, 0)
  StoneBox(<Top.x - 0.18, Top.y - 0.18, 0.66>, <Top.x + 0.18, Top.y + 0.18, 1.1>)
  Chimney(<Top.x, Top.y, 1.1>, Top.z + 0.03, 0.25)
  union {
    cylinder { <0, -0.02, 0.15>, <0, 0.03, 0.15>, 0.13 texture { Glow } }
    box { <-0.13, -0.02, 0>, <0.13, 0.03, 0.15> texture { Glow } } union { ArchStones(0.13, 0.10, 6) translate z*0.15 }
    translate <0.77, 0.34, 0.08>
  }
  #for (I, 0, 22) Ore(<0.86 + Roll(-0.24, 0.24), 0.88 + Roll(-0.2, 0.2), 0.07 + Roll(0, 0.08)>, Roll(0.05, 0.09)) #end
  object { Barrel(0.23) translate <1.16, 0.45, 0.03> } object { Crate(0.22) translate <1.12, -0.52, 0.03> }
  object { Lantern(0.55) translate <-0.62, 1.2, 0.03> }
}
