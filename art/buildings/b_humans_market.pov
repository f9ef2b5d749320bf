// make: size=512x448
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-0.3, -0.3);
#declare Red = <0.74, 0.20, 0.15>; #declare Green = <0.25, 0.50, 0.26>; #declare Yellow = <0.86, 0.60, 0.16>;
// A stall with goods, seen from +y
#macro Stall(Wide, C, G1, G2, G3) union {
  #for (S, -1, 1, 2)
    Beam(<S*(Wide/2 - 0.03), 0.30, 0>, <S*(Wide/2 - 0.03), 0.30, 0.62>, 0.05, 0.05)
    Beam(<S*(Wide/2 - 0.03), -0.1, 0>, <S*(Wide/2 - 0.03), -0.1, 0.82>, 0.05, 0.05)
  #end
  object { Block(<-Wide/2, 0.08, 0>, <Wide/2, 0.34, 0.27>, 0.015, 0.005) texture { Pick(Planks) } }
  Beam(<-Wide/2 - 0.02, 0.21, 0.28>, <Wide/2 + 0.02, 0.21, 0.28>, 0.32, 0.035)
  #local Goods = array[3] { G1, G2, G3 };
  #for (I, 0, 2) object { Basket(0.24, Goods[I]) translate <(I - 1)*Wide*0.31, 0.21, 0.28> } #end
  object { Awning(Wide + 0.12, 0.62, 0.86, 0.22, C) translate <0, -0.16, 0> } }
#end
union {
  Plot(1.38, Plain(<0.62, 0.52, 0.38>)) Flags(<-1.24, -1.24, 0.03>, <1.24, 1.24, 0.03>, 0.2)
  // the market hall in the middle: arcades below, a turret on the roof
  StoneBox(<-0.86, -0.86, 0.03>, <0.26, 0.26, 0.72>)
  #for (I, 0, 1)
    #for (K, 0, 1)
      union {
        box { <-0.15, -0.02, 0>, <0.15, 0.05, 0.32> texture { Dark } }
        cylinder { <0, -0.02, 0.32>, <0, 0.05, 0.32>, 0.15 texture { Dark } }
        union { ArchStones(0.15, 0.14, 7) translate <0, 0.03, 0.32> }
        #for (S, -1, 1, 2) #for (J, 0, 1) Stone(<0.07, 0.13, 0.155>, <S*0.175, 0.03, 0.08 + J*0.16>, 0) #end #end
    #if (K) OnRight(<0.25, -0.57 + I*0.54, 0.04>) #else OnLeft(<-0.57 + I*0.54, 0.25, 0.04>) #end } #end #end
  Cover(ClayTile, ClayTiles, 0.14, 0.125)
  HipRoof(<-1.0, -1.0, 0>, <0.42, 0.42, 0>, 0.68, 0.72, 0.71, 0)
  TimberStorey(<-0.5, -0.5, 1.0>, <-0.1, -0.1, 1.66>, 1, 1)
  #for (K, 0, 1)
    union {
      cylinder { 0, y*0.05, 0.13 Plain(<0.95, 0.91, 0.80>) } torus { 0.13, 0.022 translate y*0.04 texture { Gold } }
      Beam(y*0.06, <0, 0.06, 0.10>, 0.02, 0.02) Beam(y*0.06, <0.065, 0.06, -0.02>, 0.02, 0.02)
      #if (K) OnRight(<-0.1, -0.3, 1.42>) #else OnLeft(<-0.3, -0.1, 1.42>) #end
    }
  #end
  HipRoof(<-0.60, -0.60, 0>, <0.0, 0.0, 0>, 1.64, Top - 1.74, 0.30, 0)
  sphere { <-0.3, -0.3, Top - 0.07>, 0.06 texture { Gold } }
  // stalls on both streets
  object { Stall(0.74, Red, <0.80, 0.16, 0.12>, <0.92, 0.62, 0.16>, <0.42, 0.62, 0.20>) translate <-0.72, 0.66, 0.03> }
  object {
    Stall(0.74, RaceColour, <0.90, 0.52, 0.15>, <0.55, 0.22, 0.42>, <0.86, 0.78, 0.42>) translate <0.22, 0.66, 0.03>
  }
  object {
    Stall(0.74, Yellow, <0.50, 0.30, 0.16>, <0.76, 0.26, 0.16>, <0.46, 0.60, 0.24>) OnRight(<0.68, -0.62, 0.03>)
  }
  object { Crate(0.2) translate <-1.14, 1.12, 0.03> } object { Sack(0.19, Linen) translate <-0.3, 1.16, 0.03> }
  object { Sack(0.17, <0.72, 0.56, 0.38>) translate <-0.14, 1.12, 0.03> }
  object { Barrel(0.24) translate <0.78, 1.1, 0.03> } object { Barrel(0.2) translate <0.98, 0.96, 0.03> }
  object {
    Stall(0.6, Green, <0.86, 0.50, 0.55>, <0.94, 0.90, 0.80>, <0.62, 0.40, 0.72>) scale 0.86 OnRight(<0.78, 0.10, 0.03>)
  }
  object { Basket(0.2, <0.90, 0.72, 0.22>) translate <0.72, 0.62, 0.03> }
  object { Crate(0.18) translate <1.16, -1.12, 0.03> }
}
