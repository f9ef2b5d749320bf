// make: size=512x448
// The stags live in a giant's hollow log.
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Lying = array[4] { <-0.30, 0.16, 0.62>, <-0.24, -0.30, 0.64>, <-0.30, -0.75, 0.62>, <-0.24, -1.22, 0.56> };
#declare Widths = array[4] { 0.74, 0.66, 0.64, 0.60 };
#declare HollowLog = Grow(Lying, Widths, 9, 0.05)
#declare LeftTop = At(0.30, 0.20, -0.9);
#declare Left = array[3] { <-0.52, -0.20, 1.10>, <-0.62, -0.14, 1.42>, LeftTop };
#declare RightTop = At(0.70, 0.27, -1.2);
#declare Right = array[3] { <0.02, -0.90, 1.05>, <0.10, -0.96, 1.35>, RightTop };
#declare Sapling = array[3] { 0.14, 0.09, 0.05 };
// A wreath of twigs woven between posts
#macro Wattle(A, B, High)
  #local N = ceil(vlength(B - A)/0.2); #local D = (B - A)/N; #local Aside = vnormalize(vcross(D, z))*0.03;
  union {
    #for (I, 0, N) Limb(A + D*I, 0.028, A + D*I + z*(High + 0.05*mod(I, 2)), 0.022) #end
    #for (I, 0, N - 1) #for (K, 0, 3)
      #local S = (mod(I + K, 2)*2 - 1); #local Z = z*(0.05 + K*High*0.24);
      Limb(A + D*I + Z - Aside*S, 0.018, A + D*(I + 0.5) + Z, 0.018)
      Limb(A + D*(I + 0.5) + Z, 0.018, A + D*(I + 1) + Z + Aside*S, 0.018)
    #end #end
    texture { Bent }
  }
#end
union {
  Plot(1.38, Turf) Rim(1.38, 44) Tufts(<-1.2, 0.3, 0.03>, <1.2, 1.2, 0.03>, 70, 0.08)
  object { HollowLog texture { OldBark } }
  cylinder { <-0.30, 0.18, 0.62>, <-0.28, -0.5, 0.62>, 0.54 texture { Dark } }
  torus { 0.62, 0.12 translate <-0.30, 0.20, 0.62> texture { Bent } }
  torus { 0.56, 0.04 translate <-0.30, 0.27, 0.62> texture { DarkBent } }
  object { Block(<-0.80, 0.10, 0.0>, <0.20, 0.34, 0.12>, 0.03, 0.01) texture { Pick(Planks) } }
  // stems that sprouted from it
  union { Grow(Left, Sapling, 5, 0.08) Grow(Right, Sapling, 5, 0.08) texture { OldBark } }
  Foliage(<0.60, 0.56, 0.18>, <0.98, 0.78, 0.32>)
  Crown(0.31, 0.148, -0.9, 1.35, 0.46, 6) Crown(0.70, 0.215, -1.2, 1.05, 0.38, 5)
  Cloud(<-0.02, 0.02, 1.16>, <0.24, 0.22, 0.12>) Cloud(<0.34, -0.62, 0.92>, <0.20, 0.30, 0.12>)
  OnBark(HollowLog, RoundWindow(0.12), 0.2, <-0.28, -0.42, 0.66>, 0)
  OnBark(HollowLog, RoundWindow(0.12), 0.2, <-0.28, -0.86, 0.66>, 0)
  object { Antlers(0.44) rotate z*90 translate <-0.30, 0.34, 1.24> }
  object { LeafShield(0.14) translate <-0.30, 0.36, 1.20> }
  // stags, one still in the dark
  object { Stag(0.60, <0.88, 0.78, 0.62>) rotate z*78 translate <-0.36, 0.22, 0.12> }
  object { Stag(0.74, <0.74, 0.48, 0.27>) rotate z*8 translate <0.42, 0.72, 0.03> }
  Wattle(<-1.22, 0.45, 0.03>, <-1.22, 1.22, 0.03>, 0.24) Wattle(<-1.22, 1.22, 0.03>, <0.20, 1.22, 0.03>, 0.24)
  Wattle(<1.22, -0.10, 0.03>, <1.22, 0.70, 0.03>, 0.24)
  object { Bale(0.26) translate <-0.92, 0.80, 0.03> } object { Bale(0.24) rotate z*70 translate <0.86, -0.25, 0.03> }
  object { Basket(0.22, <0.80, 0.22, 0.16>) translate <0.62, 0.12, 0.03> }
  object { Drop(<-0.86, 0.42, 1.05>, 0.10, 0.05, Candle) }
  Flowers(<0.4, 0.9, 0.03>, <1.2, 1.2, 0.03>, 16, <0.97, 0.95, 0.90>)
}
