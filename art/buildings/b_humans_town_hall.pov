// make: size=1024x1024
#include "kit.inc"
TownHallFrame()
// The whole town in one picture: a keep and its houses inside a closed ring wall. E: outer face of the wall
#declare E = 2.54; #declare Peak = RowHeight(-0.62, -0.21, 0.055);
#declare High = 0.62;
#macro Rampart(L) union {
  StoneFace(L, 0, High) #for (I, 0, floor(L/0.36)) Stone(<0.2, 0.11, 0.15>, <0.1 + I*0.36, -0.03, High + 0.10>, 0) #end
  #for (I, 0, floor(L/0.36) - 1) Stone(<0.37, 0.36, 0.07>, <0.18 + I*0.36, -0.16, High + 0.01>, 0) #end } #end
#macro CornerTower(P, Top) union {
  StoneBox(<-0.30, -0.30, 0>, <0.30, 0.30, Top>)
  object { Block(<-0.31, -0.31, Top>, <0.31, 0.31, Top + 0.08>, 0.02, 0) texture { Stones[1] } }
  object { Block(<-0.25, -0.25, Top>, <0.25, 0.25, Top + 0.22>, 0.01, 0) texture { Plaster } }
  Cover(SlateTile, BlueTiles, 0.14, 0.13) HipRoof(<-0.29, -0.29, 0>, <0.29, 0.29, 0>, Top + 0.20, 0.62, 0.29, 0)
  sphere { z*(Top + 0.84), 0.05 texture { Gold } }
  object { ArchWindow(0.05, 0.15) OnLeft(<0, 0.31, Top*0.55>) }
  object { ArchWindow(0.05, 0.15) OnRight(<0.31, 0, Top*0.55>) } translate P } #end
union {
  box { <-E + 0.1, -E + 0.1, -0.01>, <E - 0.1, E - 0.1, 0.02> texture { Turf } }
  Flags(<-2.2, 1.45, 0.0>, <2.2, 2.2, 0.0>, 0.21) Flags(<1.45, -2.2, 0.0>, <2.2, 1.45, 0.0>, 0.21)
  // the ring wall
  box { <-E + 0.03, -E + 0.03, 0>, <E - 0.03, -E + 0.33, High> texture { Mortar } }
  box { <-E + 0.03, -E + 0.03, 0>, <-E + 0.33, E - 0.03, High> texture { Mortar } }
  box { <-E + 0.03, E - 0.33, 0>, <1.75, E - 0.03, High> texture { Mortar } }
  box { <E - 0.33, -E + 0.03, 0>, <E - 0.03, 1.75, High> texture { Mortar } }
  object { Rampart(3.85) translate <-E + 0.45, E, 0> } object { Rampart(3.85) rotate z*-90 translate <E, 1.75, 0> }
  object { Rampart(4.3) translate <-E + 0.45, -E + 0.36, 0> }
  object { Rampart(4.3) rotate z*-90 translate <-E + 0.36, E - 0.45, 0> }
  CornerTower(<-E + 0.32, E - 0.32, 0>, 0.98) CornerTower(<E - 0.32, -E + 0.32, 0>, 0.98)
  CornerTower(<-E + 0.32, -E + 0.32, 0>, 1.0)
  // the gate in the front corner, straight towards the viewer
  union {
    #for (S, -1, 1, 2)
      union {
        Drum(0.27, 0.25, 0, 1.0) cylinder { z*0.98, z*1.06, 0.29 texture { Stones[1] } }
        #for (I, 0, 6) Stone(<0.09, 0.12, 0.12>, vrotate(<0, 0.25, 1.11>, z*(I*50 + 30)), I*50 + 30) #end
      cylinder { z*1.04, z*1.16, 0.20 texture { Plaster } } Cover(SlateTile, BlueTiles, 0.13, 0.12)
      Spire(0.30, 1.12, 0.60) sphere { z*1.72, 0.045 texture { Gold } } translate <S*0.47, 0, 0> } #end
    difference {
      box { <-0.5, -0.4, 0>, <0.5, 0.10, 0.92> }
      union { cylinder { <0, -3, 0.42>, <0, 1, 0.42>, 0.24 } box { <-0.24, -3, -1>, <0.24, 1, 0.42> } }
      texture { Mortar }
    }
    union { ArchStones(0.24, 0.12, 9) translate <0, 0.12, 0.42> }
    #for (I, 0, 2) Stone(<0.2, 0.06, 0.14>, <-0.2 + I*0.2, 0.11, 0.80>, 0) #end
    object { Block(<-0.42, -0.4, 0.90>, <0.42, 0.15, 0.97>, 0.015, 0) texture { Stones[1] } }
    union { Battlement(0.56, 0.1, 0.12, 3) translate <-0.28, 0.10, 0.96> }
    box { <-0.24, -0.12, 0>, <0.24, -0.08, 0.70> texture { Dark } }
    #for (I, 0, 3) Bar(<-0.17 + I*0.115, -0.07, 0>, <-0.17 + I*0.115, -0.07, 0.60>, 0.10, 0.03, Planks) #end
    object { Shield(0.11, RaceColour) translate <0, 0.18, 0.80> }
    rotate z*-45 translate <1.96, 1.96, 0> }
  // the paved tip before the gate
  #for (I, 0, 9)
    #for (J, 0, 9)
      #local P = <1.45 + I*0.12, 1.45 + J*0.12, 0>;
      #if (P.x + P.y > 3.9 & abs(P.x - P.y) < 0.92) Paver(<0.11, 0.11, 0.06>, P, 0) #end
    #end
  #end
  prism {
    linear_spline -0.03, 0.015, 4, <E, 1.62>, <E, E>, <1.62, E>, <E, 1.62> matrix <1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0>
    texture { Pavers[6] }
  }
  // the keep: a great hall, a tall tower, turrets
  StoneBox(<-1.25, -1.25, 0>, <0.95, 0.75, 1.35>)
  object { Block(<-1.32, -1.32, 1.33>, <1.02, 0.82, 1.43>, 0.025, 0) texture { Stones[1] } }
  union { Battlement(2.3, 0.12, 0.16, 8) translate <-1.30, 0.76, 1.42> }
  union { Battlement(2.1, 0.12, 0.16, 7) rotate z*-90 translate <0.96, 0.80, 1.42> }
  Cover(SlateTile, BlueTiles, 0.17, 0.15)
  GableRoof(<-1.16, -1.12, 0>, <0.86, 0.62, 0>, 1.44, 1.15, 0.03) GableWall(0.74, -1.0, 0.5, 1.46, 1.05)
  object { ArchWindow(0.13, 0.26) OnRight(<0.75, -0.25, 1.62>) }
  #for (I, 0, 3) object { ArchWindow(0.10, 0.34) OnLeft(<-0.98 + I*0.46, 0.75, 0.62>) } #end
  #for (I, 0, 2) object { ArchWindow(0.10, 0.34) OnRight(<0.95, -0.92 + I*0.50, 0.62>) } #end
  union {
    StoneBox(<-0.42, -0.42, 1.2>, <0.42, 0.42, 3.0>)
    #for (I, 0, 3)
      #local P = -0.36 + I*0.24; Stone(<0.1, 0.14, 0.16>, <P, 0.43, 2.94>, 0)
      Stone(<0.14, 0.1, 0.16>, <0.43, P, 2.94>, 0)
    #end
    object { Block(<-0.5, -0.5, 3.0>, <0.5, 0.5, 3.10>, 0.02, 0) texture { Stones[1] } }
    union { Battlement(1.0, 0.1, 0.16, 4) translate <-0.5, 0.44, 3.09> }
    union { Battlement(1.0, 0.1, 0.16, 4) rotate z*-90 translate <0.44, 0.5, 3.09> }
    object { Block(<-0.36, -0.36, 3.05>, <0.36, 0.36, 3.40>, 0.02, 0) texture { Plaster } }
    HipRoof(<-0.48, -0.48, 0>, <0.48, 0.48, 0>, 3.34, Peak - 3.46, 0.48, 0)
    sphere { z*(Peak - 0.07), 0.07 texture { Gold } }
    #for (K, 0, 1)
      #for (I, 0, 1)
        union {
          object { ArchWindow(0.085, 0.26) }
          #if (K) OnRight(<0.43, 0, 1.9 + I*0.55>) #else OnLeft(<0, 0.43, 1.9 + I*0.55>) #end
        }
      #end
    #end
    translate <-0.62, -0.21, 0> }
  #for (I, 0, 2) #local T = array[3] { <-1.25, 0.75, 2.02>, <0.95, 0.75, 1.86>, <0.95, -1.25, 2.1> };
    union {
      Drum(0.31, 0.29, 0, T[I].z) cylinder { z*(T[I].z - 0.03), z*(T[I].z + 0.05), 0.35 texture { Stones[1] } }
      cylinder { z*T[I].z, z*(T[I].z + 0.26), 0.27 texture { Plaster } }
      #for (K, 0, 3)
        object { ArchWindow(0.045, 0.10) translate y*0.265 rotate z*(K*45 - 90) translate z*(T[I].z + 0.08) }
      #end
      Spire(0.42, T[I].z + 0.24, 0.86) sphere { z*(T[I].z + 1.11), 0.05 texture { Gold } } translate <T[I].x, T[I].y, 0>
      } #end
  object { Door(0.44, 0.6) OnLeft(<-0.05, 0.77, 0.02>) }
  object { Pennant(0.3, 0.66, RaceColour) OnLeft(<-0.78, 0.79, 0.58>) }
  object { Pennant(0.34, 0.8, RaceColour) OnLeft(<-0.62, 0.26, 2.88>) }
  object { Pennant(0.34, 0.8, RaceColour) OnRight(<-0.15, -0.21, 2.88>) }
  // houses lean on the inner side of the wall
  Cover(ClayTile, ClayTiles, 0.15, 0.13)
  House(<-2.1, 0.05, 0>, <-1.5, 1.25, 0>, 0.42, 0.86, 0.62, "y")
  House(<-2.1, -1.45, 0>, <-1.45, -0.35, 0>, 0.5, 1.1, 0.75, "y")
  House(<-0.9, -2.1, 0>, <0.3, -1.5, 0>, 0.5, 1.1, 0.7, "x")
  House(<0.9, -2.1, 0>, <1.9, -1.55, 0>, 0.4, 0.86, 0.62, "x")
  House(<1.42, -1.05, 0>, <2.05, -0.1, 0>, 0.34, 0.76, 0.58, "y")
  House(<-1.25, 1.42, 0>, <-0.45, 2.02, 0>, 0.32, 0.74, 0.52, "x")
  #for (I, 0, 1)
    object { Window(0.13, 0.16) OnLeft(<-1.05 + I*0.42, 2.06, 0.42>) }
    object { Window(0.13, 0.16) OnRight(<2.09, -0.8 + I*0.45, 0.44>) }
  #end
  object { Window(0.14, 0.17) OnLeft(<-1.8, 1.29, 0.52>) } object { Window(0.13, 0.16) OnLeft(<1.74, -0.06, 0.44>) }
  // life in the yard
  object { LeafTree(1.0, OakGreen) translate <1.75, 0.55, 0> }
  object { LeafTree(0.85, AutumnRed) translate <0.35, 1.72, 0> }
  object { LeafTree(0.8, OakGreen) translate <-1.75, 1.85, 0> } object { Bush(0.16, OakGreen) translate <1.3, 0.25, 0> }
  object { Bush(0.16, OakGreen) translate <0.62, 1.15, 0> }
  object { Well(0.2) translate <1.15, 1.15, 0.02> }
  object { Awning(0.6, 0.36, 0.5, 0.14, <0.72, 0.20, 0.15>) translate <0.95, 1.62, 0> }
  object { Crate(0.2) translate <0.85, 1.88, 0> } object { Barrel(0.2) translate <1.08, 1.9, 0> }
  object { Cart(0.4) rotate z*-50 translate <1.78, 1.05, 0.02> }
}
