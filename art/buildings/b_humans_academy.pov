// make: size=512x512
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-0.30, -0.30);
#declare Dome = texture {
  pigment {
    radial frequency 16 color_map {
      [0 srgb <0.13, 0.29, 0.58>] [0.12 srgb <0.23, 0.42, 0.74>] [0.9 srgb <0.26, 0.46, 0.78>] [1 srgb <0.13, 0.29,
          0.58>]
    }
    rotate x*90
  }
  finish { diffuse 0.9 specular 0.25 roughness 0.06 }
}
// An open book for the gable
#declare Book = union {
  #for (S, -1, 1, 2)
    object { Block(<0, 0, -0.13>, <0.21, 0.03, 0.13>, 0.008, 0) Plain(<0.96, 0.92, 0.80>) rotate z*14 scale <S, 1, 1> }
    object { Block(<0, -0.025, -0.15>, <0.23, 0.002, 0.15>, 0.008, 0) Plain(RaceColour) rotate z*14 scale <S, 1, 1> }
    #for (I, 0, 3)
      object {
        Block(<0.04, 0.03, -0.002>, <0.17, 0.034, 0.012>, 0.001, 0) Plain(<0.42, 0.32, 0.22>) rotate z*14
        scale <S, 1, 1> translate z*(I*0.055 - 0.08)
      }
    #end
  #end
};
union {
  Plot(1.38, Turf) Rim(1.38, 30) Flags(<-1.24, 0.66, 0.03>, <1.24, 1.24, 0.03>, 0.2)
  Flags(<0.72, -1.2, 0.03>, <1.24, 0.66, 0.03>, 0.2)
  // a square house of learning under a dome
  StoneBox(<-1.0, -1.0, 0.03>, <0.5, 0.5, 1.02>)
  object { Block(<-1.08, -1.08, 1.0>, <0.58, 0.58, 1.1>, 0.025, 0) texture { Pick(Stones) } }
  #for (I, 0, 2)
    #if (I != 1) object { ArchWindow(0.11, 0.36) OnLeft(<-0.25 + (I - 1)*0.50, 0.5, 0.36>) } #end
    object { ArchWindow(0.11, 0.36) OnRight(<0.5, -0.25 + (I - 1)*0.48, 0.36>) }
  #end
  #for (I, 0, 3)
    #local A = -0.96 + I*0.47;
    object { Block(<A - 0.05, 0.48, 0.03>, <A + 0.05, 0.56, 1.02>, 0.015, 0) texture { Stones[1] } }
    object { Block(<0.48, A - 0.05, 0.03>, <0.56, A + 0.05, 1.02>, 0.015, 0) texture { Stones[1] } }
  #end
  Drum(0.62, 0.62, 1.08, 1.42)
  union { Drum(0.60, 0.60, 1.08, 1.40) cylinder { z*1.38, z*1.46, 0.68 texture { Pick(Stones) } }
    #for (I, 0, 4) object { ArchWindow(0.06, 0.12) translate y*0.60 rotate z*(-90 + I*36 + 18) translate z*1.15 } #end
    sphere { 0, 0.63 scale <1, 1, 0.92> texture { Dome } translate z*1.45 }
    #for (I, 0, 15)
      torus {
        0.632, 0.014 rotate x*90 rotate x*90 scale <1, 1, 0.92> rotate z*I*22.5 translate z*1.45 texture { Gold }
      }
    #end
    cylinder { z*2.0, z*2.12, 0.12 texture { Pick(Stones) } }
    cone { z*2.12, 0.17, z*(Top - 0.16), 0.02 texture { Dome } } sphere { z*(Top - 0.10), 0.05 texture { Gold } }
    sphere { z*(Top - 0.03), 0.025 texture { Gold } }
    translate <-0.25, -0.25, 0> }
  #for (I, 0, 2)
    #local P = array[3] { <-1.0, 0.5, 1.1>, <0.5, 0.5, 1.1>, <0.5, -1.0, 1.1> };
    Stone(<0.15, 0.15, 0.14>, P[I] + z*0.06, 0) sphere { P[I] + z*0.19, 0.075 texture { Gold } }
  #end
  // the porch
  #for (S, -1, 1, 2)
    cylinder { <-0.25 + S*0.31, 0.88, 0.12>, <-0.25 + S*0.31, 0.88, 0.66>, 0.06 texture { Stones[1] } }
    Stone(<0.18, 0.18, 0.08>, <-0.25 + S*0.31, 0.88, 0.68>, 0)
    Stone(<0.18, 0.18, 0.08>, <-0.25 + S*0.31, 0.88, 0.14>, 0)
  #end
  object { Block(<-0.72, 0.5, 0.02>, <0.22, 1.02, 0.11>, 0.02, 0) texture { Pick(Stones) } }
  object { Block(<-0.82, 0.5, 0.02>, <0.32, 1.13, 0.06>, 0.02, 0) texture { Pick(Stones) } }
  object { Door(0.36, 0.56) OnLeft(<-0.25, 0.52, 0.1>) }
  Cover(SlateTile, BlueTiles, 0.13, 0.12) GableRoofY(<-0.76, 0.46, 0>, <0.26, 1.06, 0>, 0.70, 0.46, 0)
  GableWallY(1.0, -0.70, 0.20, 0.73, 0.38)
  object { Book scale 0.9 OnLeft(<-0.25, 1.03, 0.84>) }
  // a globe of rings, beds of flowers
  union {
    torus { 0.19, 0.016 } torus { 0.19, 0.016 rotate x*90 rotate z*20 } torus { 0.19, 0.016 rotate x*55 }
    sphere { 0, 0.075 } cylinder { z*-0.42, z*-0.18, 0.03 } texture { Gold } translate <0.95, 0.95, 0.55>
  }
  Stone(<0.26, 0.26, 0.12>, <0.95, 0.95, 0.08>, 0)
  object { Conifer(0.72, PineGreen) translate <-1.1, 0.78, 0.03> }
  object { Bush(0.15, OakGreen) translate <0.62, 0.62, 0.03> }
  object { Bush(0.15, OakGreen) translate <1.08, -0.9, 0.03> }
  object { Conifer(0.66, PineGreen) translate <1.05, -0.25, 0.03> }
  object { Ivy(0.4, 0.95, 44) OnRight(<0.53, 0.36, 0.03>) }
}
