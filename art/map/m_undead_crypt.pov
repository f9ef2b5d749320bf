// make: size=320x320
#declare Race = "dwarves";
#include "kit.inc"
#declare Stones = StoneFamily(<0.52, 0.55, 0.55>, 1)
#declare Pavers = PaverFamily(<0.50, 0.52, 0.50>, 1)
#declare Ghost = texture {
  pigment { gradient z color_map { [0 srgb <0.35, 0.95, 0.62>] [1 srgb <0.08, 0.42, 0.34>] } scale 1.1 }
  finish { emission 0.6 diffuse 0.2 }
}
#macro Grave(Kind)
  union {
    object { Block(<-0.17, -0.05, 0>, <0.17, 0.05, 0.36>, 0.03, 0.015) }
    #if (Kind)
      cylinder { <0, -0.05, 0.36>, <0, 0.05, 0.36>, 0.165 } #else
      object { Block(<-0.07, -0.05, 0.34>, <0.07, 0.05, 0.66>, 0.02, 0.01) }
      object { Block(<-0.2, -0.05, 0.44>, <0.2, 0.05, 0.55>, 0.02, 0.01) }
    #end
    texture { Pick(Stones) } rotate <Roll(-8, 8), Roll(-10, 10), Roll(-14, 14)>
  }
#end
#declare Barren = texture {
  pigment { granite color_map { [0 srgb <0.28, 0.30, 0.24>] [1 srgb <0.46, 0.48, 0.36>] } scale 0.9 }
  finish { diffuse 0.9 }
}
MapFrame(1.7)
union {
  Patch(1.7, Barren)
  #for (I, 0, 4) Paver(<0.5, 0.24, 0.08>, <-0.25 + Roll(-0.05, 0.05), 0.62 + I*0.2, 0.06>, Roll(-6, 6)) #end
  StoneBox(<-1.05, -1.0, 0.03>, <0.55, 0.36, 0.2>) StoneBox(<-0.95, -0.9, 0.2>, <0.45, 0.26, 1.15>)
  object { Block(<-1.05, -1.0, 1.14>, <0.55, 0.36, 1.26>, 0.03, 0.01) texture { Stones[1] } }
  Cover(SlateTile, TileFamily(<0.30, 0.35, 0.40>, 1.5), 0.2, 0.17)
  GableRoofY(<-1.1, -1.05, 0>, <0.6, 0.44, 0>, 1.24, 0.78, 0.03) GableWallY(0.28, -0.95, 0.45, 1.26, 0.68)
  box { <-0.49, 0.24, 0.1>, <-0.01, 0.31, 0.66> texture { Ghost } }
  cylinder { <-0.25, 0.24, 0.66>, <-0.25, 0.31, 0.66>, 0.24 texture { Ghost } }
  union { ArchStones(0.24, 0.18, 9) translate <-0.25, 0.29, 0.66> }
  #for (S, -1, 1, 2) #for (I, 0, 2) Stone(<0.12, 0.18, 0.19>, <-0.25 + S*0.29, 0.29, 0.18 + I*0.18>, 0) #end #end
  object { Skull(0.3) rotate z*90 translate <-0.25, 0.36, 1.44> }
  object { ArchWindow(0.09, 0.24) OnRight(<0.46, -0.32, 0.5>) }
  object { Grave(1) translate <0.85, 0.62, 0.04> } object { Grave(0) translate <0.55, 1.05, 0.04> }
  object { Grave(1) translate <-1.05, 0.85, 0.04> } object { Grave(0) translate <1.2, 0.1, 0.04> }
  object { Grave(1) rotate z*-40 translate <1.02, -0.5, 0.04> }
  object { DeadTree(1.7) translate <1.0, -0.95, 0> } object { DeadTree(1.1) rotate z*40 translate <-1.25, 0.35, 0> }
  object { Skull(0.2) rotate z*20 translate <0.25, 0.75, 0.04> }
}
