// make: size=512x480
// The moon market: stalls under night-blue leaves around a lamp like a full moon
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Night = <0.30, 0.34, 0.66>; #declare Plum = <0.56, 0.34, 0.62>; #declare Lake = <0.22, 0.54, 0.58>;
#declare MoonAt = At(0.60, 0.165, -0.7); #declare Foot = <-0.72, -0.40, 0>;
#declare Bend = At(0.36, 0.13, -0.9); #declare Hook = MoonAt + z*0.33;
#declare Path = array[5] { Foot, <-0.66, -0.46, 0.6>, <-0.84, -0.30, 1.25>, Bend, Hook };
#declare Widths = array[5] { 0.30, 0.20, 0.15, 0.10, 0.04 };
#declare Crook = Grow(Path, Widths, 6, 0.18)
// A stall facing +y under one great leaf that bends down from its stem
#macro LeafStall(C, G1, G2, G3)
  union {
    object { Block(<-0.38, 0.0, 0.23>, <0.38, 0.32, 0.28>, 0.02, 0.006) texture { Pick(Planks) } }
    #for (I, -1, 1, 2) Limb(<I*0.30, 0.16, 0>, 0.05, <I*0.32, 0.16, 0.24>, 0.04) #end
    object { Block(<-0.34, 0.285, 0.05>, <0.34, 0.31, 0.25>, 0.01, 0.004) Cloth(C*0.85) }
    #for (I, -2, 2) sphere { <I*0.135, 0.31, 0.055>, 0.022 texture { Gold } } #end
    #local Goods = array[3] { G1, G2, G3 };
    #for (I, 0, 2) object { Basket(0.24, Goods[I]) translate <(I - 1)*0.23, 0.17, 0.28> } #end
    Bough(<0, -0.22, 0>, <0.04, -0.36, 0.6>, <0, -0.16, 0.98>, 0.06, 0.04)
    #for (I, -1, 1)
      object {
        RoofLeaf(0.74 - 0.06*abs(I), 0.62, 0.22, C*(1 + 0.14*I)) rotate y*14 rotate z*(90 - I*46)
        translate <I*0.05, -0.18, 0.95 - 0.012*abs(I)>
      }
    #end
    object { Drop(<0.33, 0.24, 0.78>, 0.10, 0.045, Candle) }
    object { Drop(<-0.33, 0.24, 0.78>, 0.10, 0.045, Moonlight) }
    texture { DarkBent }
  }
#end
union {
  Plot(1.38, Plain(StoneColour*0.7)) Flags(<-1.24, -1.24, 0.03>, <1.24, 1.24, 0.03>, 0.2)
  object { Crook texture { PaleBark } }
  union {
    Roots(Foot, 0.30, 0.4, -50, 140, 7)
    Bough(<-0.84, -0.30, 1.20>, <-1.1, 0.1, 1.35>, At(0.13, 0.31, -0.6), 0.09, 0.03) texture { PaleBark }
  }
  Foliage(<0.32, 0.46, 0.58>, <0.90, 0.86, 1.0>)
  Crown(0.27, 0.140, -1.0, 1.25, 0.46, 6) Crown(0.12, 0.30, -0.6, 0.60, 0.25, 4)
  // the moon
  sphere {
    0, 0.30
    texture {
      pigment {
        bozo turbulence 0.6
        color_map { [0.40 srgb <1.0, 0.93, 0.66>] [0.50 srgb <0.86, 0.76, 0.50>] [0.70 srgb <0.80, 0.69, 0.46>] }
        scale 0.11
      }
      finish { emission 0.40 diffuse 0.6 }
    }
    translate MoonAt
  }
  torus { 0.31, 0.022 rotate x*90 translate MoonAt texture { Gold } }
  cone { MoonAt + z*0.24, 0.14, MoonAt + z*0.36, 0.02 texture { Gold } }
  cone { MoonAt - z*0.28, 0.08, MoonAt - z*0.46, 0.003 texture { Gold } }
  object { LeafStall(Night, <0.80, 0.20, 0.16>, <0.94, 0.66, 0.20>, <0.46, 0.64, 0.24>) translate <-0.72, 0.66, 0.03> }
  object { LeafStall(Plum, <0.94, 0.90, 0.80>, <0.56, 0.26, 0.46>, <0.90, 0.52, 0.16>) translate <0.16, 0.66, 0.03> }
  object { LeafStall(Lake, <0.86, 0.50, 0.55>, <0.62, 0.42, 0.76>, <0.96, 0.82, 0.42>) OnRight(<0.62, -0.70, 0.03>) }
  object {
    LeafStall(Plum*<0.8, 1.1, 1.2>, <0.92, 0.62, 0.16>, <0.42, 0.62, 0.30>, <0.80, 0.20, 0.16>) scale 0.92
    OnRight(<0.66, 0.06, 0.03>)
  }
  object { Crate(0.2) translate <-1.12, 1.12, 0.03> } object { Sack(0.19, Linen) translate <-0.26, 1.14, 0.03> }
  object { Barrel(0.22) translate <0.88, 0.98, 0.03> }
  object { Drop(At(0.38, 0.28, -0.6), 0.12, 0.045, Candle) }
  object { Drop(At(0.20, 0.31, -0.6), 0.16, 0.05, Moonlight) }
  // sleeping guard of the market
  object { Owl(0.30, <0.66, 0.62, 0.58>) rotate z*50 translate <0.90, 0.98, 0.25> }
}
