// make: size=512x512
// Nothing is sold here that has not lain on the great scales.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

#macro Scales(High)
  union {
    Hewn(<-0.30, -0.22, 0>, <0.30, 0.22, 0.14>) cylinder { 0, z*High, 0.065 } cone { z*0.12, 0.17, z*0.36, 0.065 }
    sphere { z*High, 0.12 texture { Gold } } cone { z*(High + 0.08), 0.06, z*(High + 0.26), 0.01 texture { Gold } }
    union {
      object { Block(<-1.0, -0.05, -0.06>, <1.0, 0.05, 0.06>, 0.02, 0) }
      #for (S, -1, 1, 2) sphere { x*S*1.0, 0.08 texture { Gold } } #end rotate y*7 translate z*(High - 0.04)
    }
    #for (S, -1, 1, 2)
      #local P = <S*0.99, 0, High - 0.04 - S*0.12>; #local D = P - z*0.72;
      #for (I, 0, 2) Chain(P, D + vrotate(<0.36, 0, 0>, z*(I*120 + 30))) #end
      intersection { sphere { 0, 1 } plane { z, 0 } scale <0.40, 0.40, 0.17> translate D }
      torus { 0.40, 0.028 rotate x*90 translate D texture { Gold } }
      #for (I, 0, 8)
        object {
          Chunks[mod(I, 6)] scale (S > 0 ? 0.16 : 0.19) rotate <I*40, I*70, 0>
          translate D + vrotate(<0.22*min(1, I), 0, 0.05 + (I = 0 ? 0.10 : 0)>, z*I*45)
          #if (S > 0) texture { Gold } #else texture { Pick(Bedrock) } #end
        }
      #end
    #end
    texture { BronzePlate }
  }
#end
#macro Counter(Wide, C, G1, G2, G3)
  union {
    Hewn(<-Wide/2, 0.02, 0>, <Wide/2, 0.30, 0.26>) #local Goods = array[3] { G1, G2, G3 };
    #for (I, 0, 2) object { Basket(0.23, Goods[I]) translate <(I - 1)*Wide*0.31, 0.17, 0.27> } #end
    object { Awning(Wide + 0.10, 0.50, 0.80, 0.20, C) translate <0, -0.10, 0> }
    #for (S, -1, 1, 2) Beam(<S*(Wide/2 - 0.02), 0.30, 0>, <S*(Wide/2 - 0.02), 0.30, 0.62>, 0.05, 0.05) #end
  }
#end
union {
  Plot(1.38, Slabs) Flags(<-1.24, -0.2, 0.03>, <1.24, 1.24, 0.03>, 0.24)
  Cliffs(0.75, 0.75, -0.42, -1.6, 0.03, 0.96, 0.13)
  object { Tunnel(0.60, 0.56) OnFront(-0.42, 0, 0.03) }
  #local P = <-0.55, -0.55, 0.98>; object { Scales(TopHeight(P.x, P.y) - P.z - 0.27) rotate z*-45 translate P }
  object {
    Counter(0.72, RaceColour, <0.80, 0.16, 0.12>, <0.92, 0.62, 0.16>, <0.42, 0.62, 0.20>) rotate z*-45
    translate <-0.42, 0.46, 0.03>
  }
  object {
    Counter(0.72, <0.20, 0.50, 0.48>, <0.62, 0.66, 0.72>, <0.84, 0.52, 0.24>, <0.70, 0.30, 0.26>)
    rotate z*-45 translate <0.46, -0.42, 0.03>
  }
  object {
    Counter(0.66, <0.62, 0.20, 0.14>, <0.86, 0.78, 0.42>, <0.50, 0.30, 0.16>, <0.90, 0.52, 0.15>)
    translate <-0.85, 0.90, 0.03>
  }
  object {
    Counter(0.66, RaceColour, <0.95, 0.92, 0.84>, <0.55, 0.22, 0.42>, <0.76, 0.26, 0.16>) OnRight(<0.90, -0.85, 0.03>)
  }
  union {
    object { Wagon(0.56) }
    #for (I, 0, 5) object { Sack(0.18, Linen) translate <-0.14 + 0.14*mod(I, 3), -0.07 + 0.14*floor(I/3), 0.34> } #end
    rotate z*-45 translate <0.72, 0.72, 0.03>
  }
  object { Cask(0.17, 0.4) translate <0.30, 1.18, 0.20> } object { Crate(0.22) translate <1.14, 0.36, 0.03> }
}
