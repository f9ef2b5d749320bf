// make: size=512x512
#include "kit.inc"
#declare Plaster = Worn(<0.93, 0.90, 0.82>, 0.06)
#declare Teal = TileFamily(<0.20, 0.46, 0.46>, 1.2);
#declare Teal2 = <0.16, 0.46, 0.42>;
BuildingFrame()
#declare Top = TopHeight(-0.5, -1.12) - 0.08;
#macro Cross(S)
  union {
    cylinder { y*-0.02, y*0.01, S*1.45 Plain(Teal2) } torus { S*1.45, S*0.14 texture { Gold } }
    object { Block(<-S, 0, -S*0.34>, <S, 0.04, S*0.34>, 0.008, 0) Plain(<0.97, 0.95, 0.88>) }
    object { Block(<-S*0.34, 0, -S>, <S*0.34, 0.045, S>, 0.008, 0) Plain(<0.97, 0.95, 0.88>) }
  }
#end
union {
  Plot(1.38, Turf) Rim(1.38, 40)
  Flags(<-0.78, 0.52, 0.03>, <-0.2, 1.24, 0.03>, 0.18) Flags(<0.62, -0.6, 0.03>, <1.24, -0.1, 0.03>, 0.18)
  Cover(ClayTile, Teal, 0.14, 0.125)
  // the long ward behind, the gabled front towards the left street
  House(<-1.1, -1.1, 0.03>, <0.98, -0.28, 0>, 0.42, 0.98, 0.82, "x")
  House(<-0.95, -1.0, 0.03>, <-0.05, 0.42, 0>, 0.46, 1.06, Top - 1.06, "y")
  ChimneyAt(0.35, 0.25, 0.42, 1.4, 0.2)
  object { Door(0.34, 0.44) OnLeft(<-0.5, 0.43, 0.04>) }
  #for (S, -1, 1, 2) object { Window(0.15, 0.22) OnLeft(<-0.5 + S*0.24, 0.46, 0.66>) } #end
  object { Cross(0.13) OnLeft(<-0.5, 0.53, 1.28>) }
  #for (I, 0, 1) object { Window(0.16, 0.22) OnLeft(<0.25 + I*0.42, -0.24, 0.56>) } #end
  object { Window(0.16, 0.22) OnRight(<1.02, -0.69, 0.56>) } object { Cross(0.09) OnRight(<1.09, -0.69, 1.18>) }
  #for (I, 0, 1) object { Window(0.15, 0.2) OnRight(<0.0, 0.18, 0.62>) } #end
  // herb garden, linen on the line, a bench
  #for (R, 0, 2)
    object { Block(<0.22, 0.22 + R*0.32, 0.02>, <1.18, 0.42 + R*0.32, 0.11>, 0.03, 0.01) Plain(<0.40, 0.27, 0.16>) }
    #for (I, 0, 6)
      object {
        Leaves scale Roll(0.055, 0.075) translate <0.30 + I*0.135, 0.32 + R*0.32, 0.14> texture { Pick(GrassGreen) }
      }
    #end
    Flowers(<0.25, 0.25 + R*0.32, 0.09>, <1.15, 0.39 + R*0.32, 0.09>, 14,
        (R = 0 ? <0.92, 0.90, 0.96> : (R = 1 ? <0.62, 0.42, 0.78> : <0.92, 0.50, 0.55>)))
    #end
  Beam(<-1.18, 0.5, 0.03>, <-1.18, 0.5, 0.6>, 0.05, 0.05) Beam(<-1.18, 1.2, 0.03>, <-1.18, 1.2, 0.6>, 0.05, 0.05)
  cylinder { <-1.18, 0.5, 0.57>, <-1.18, 1.2, 0.57>, 0.008 texture { Straw } }
  #for (I, 0, 2)
    object {
      Block(<-0.008, 0, -0.30 + mod(I, 2)*0.06>, <0.008, 0.17, 0>, 0.004, 0.004) Plain(<0.95, 0.93, 0.87>)
      translate <-1.18, 0.56 + I*0.2, 0.57>
    }
  #end
  object { Bush(0.17, GrassGreen) translate <-0.95, 0.60, 0.03> } object { Lantern(0.6) translate <-0.08, 0.62, 0.03> }
  object { Ivy(0.36, 0.8, 34) OnRight(<1.0, -0.95, 0.05>) }
  object { Barrel(0.2) translate <1.12, -0.95, 0.03> }
}
