// make: size=512x448
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-1.06, -0.62) - 0.08;
// Ears of wheat, one bundle
#declare Wheat = union {
  object { Blades scale <0.5, 0.5, 1> }
  #for (I, 0, 5)
    sphere { 0, 0.075 scale <1, 1, 2.6> translate <Roll(-0.25, 0.25), Roll(-0.25, 0.25), Roll(0.92, 1.15)> }
  #end
};
union {
  Plot(1.38, Earth) Rim(1.38, 40)
  Cover(ClayTile, TileFamily(<0.80, 0.60, 0.30>, 1.2), 0.12, 0.14)
  House(<-0.95, -1.12, 0.03>, <0.62, -0.22, 0>, 0.36, 0.78, Top - 0.78, "x")
  ChimneyAt(0.68, 0.22, -0.48, 1.0, 0.2)
  object { Door(0.26, 0.42) OnLeft(<-0.1, -0.20, 0.04>) }
  #for (S, -1, 1, 2)
    object { Window(0.15, 0.17) OnLeft(<-0.12 + S*0.48, -0.17, 0.43>) }
    object { Shutters(0.15, 0.17, <0.30, 0.50, 0.30>) OnLeft(<-0.12 + S*0.48, -0.17, 0.43>) }
  #end
  object { Window(0.17, 0.17) OnRight(<0.66, -0.67, 0.47>) }
  // wheat on the left, cabbages on the right
  #for (R, 0, 5)
    #for (I, 0, 9)
      object {
        Wheat scale Roll(0.26, 0.33) rotate z*Roll(0, 360)
        translate <-1.16 + I*0.125 + Roll(-0.02, 0.02), 0.45 + R*0.145, 0.03> texture { Straw }
      }
    #end
  #end
  #for (R, 0, 3)
    object { Block(<0.26, 0.37 + R*0.22, 0.02>, <1.2, 0.50 + R*0.22, 0.09>, 0.03, 0.01) Plain(<0.40, 0.27, 0.16>) }
    #for (I, 0, 5)
      object {
        Leaves scale Roll(0.06, 0.075)*<1, 1, 0.8> translate <0.34 + I*0.16, 0.435 + R*0.22, 0.12>
        texture { Pick(GrassGreen) }
      }
    #end
  #end
  Fence(<0.16, 0.24, 0.03>, <0.16, 1.22, 0.03>, 0.2)
  object { Cart(0.42) rotate z*70 translate <1.0, -0.1, 0.03> } object { Bale(0.24) translate <0.95, -0.85, 0.03> }
  object { Bale(0.24) rotate z*50 translate <1.1, -0.6, 0.03> }
  object { Bale(0.22) rotate z*20 translate <0.98, -0.78, 0.2> }
  object { Barrel(0.2) translate <-0.72, 0.02, 0.03> } object { Sack(0.17, Linen) translate <-0.5, 0.05, 0.03> }
  object { Basket(0.17, <0.85, 0.36, 0.12>) translate <0.3, 0.0, 0.03> }
  object { LeafTree(0.95, OakGreen) translate <-1.16, 0.05, 0.03> }
}
