// make: size=400x360
#declare Race = "elves";
#include "kit.inc"
#include "walls.inc"
GateFrame()
#declare Leafy = TileFamily(<0.30, 0.52, 0.36>, 1.4); #declare LeafTile = TileShape(1.0, 0.30);
union {
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
  // two slender towers; living boughs meet above the road
  union {
    #for (S, -1, 1, 2)
      union {
        Drum(0.40, 0.31, 0, 1.75) cylinder { z*1.72, z*1.82, 0.41 texture { Stones[1] } }
        #for (I, 0, 9)
          cylinder { vrotate(<0.35, 0, 1.8>, z*I*36), vrotate(<0.35, 0, 2.12>, z*I*36), 0.035 texture { Stones[1] } }
        #end
        cylinder { z*1.8, z*2.1, 0.22 texture { Plaster } }
      Cover(LeafTile, Leafy, 0.17, 0.15) Spire(0.50, 2.06, 1.10) sphere { z*3.17, 0.05 texture { Gold } }
      object { ArchWindow(0.05, 0.20) translate y*0.34 translate z*1.15 }
      object { Pennant(0.24, 0.60, RaceColour) translate <0, 0.40, 1.06> } translate <S*1.02, -0.45, 0> } #end
    union {
      #for (S, -1, 1, 2)
        #for (I, 0, 6)
          #local A = radians(I*13); #local B = radians((I + 1)*13);
          Limb(<S*(0.66 - 0.66*(1 - cos(A))), -0.40, 0.62 + 1.02*sin(A)>, 0.115 - I*0.006,
              <S*(0.66 - 0.66*(1 - cos(B))), -0.40, 0.62 + 1.02*sin(B)>, 0.11 - I*0.006)
        #end
        Limb(<S*0.72, -0.40, 0>, 0.15, <S*0.66, -0.40, 0.62>, 0.115)
      #end
      texture { Bark }
    }
    #for (I, 0, 13)
      #local A = radians(14 + I*11.7);
      Puff(<0.74*cos(A), -0.42 + Roll(-0.05, 0.05), 0.72 + 1.08*sin(A)>, Roll(0.15, 0.22), OakGreen)
    #end
    sphere { <0, -0.26, 1.60>, 0.13 texture { Gold } }
    Flowers(<-0.6, -0.28, 1.42>, <0.6, -0.2, 1.66>, 14, <0.96, 0.88, 0.95>)
    rotate z*-45 }
}
