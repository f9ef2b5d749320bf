// make: size=400x360
#include "kit.inc"
#include "walls.inc"
GateFrame()
// The house is built facing +y and turned to the viewer: its front runs straight across the picture.
#declare Half = 0.60; #declare Deep = 1.0; #declare Spring = 0.85;
union {
  union {
    // two drums hold the arch between them
    #for (S, -1, 1, 2) union {
      Drum(0.42, 0.36, 0, 1.95) cylinder { z*1.92, z*2.04, 0.46 texture { Stones[1] } }
      #for (I, 0, 8) Stone(<0.12, 0.15, 0.16>, vrotate(<0, 0.40, 2.11>, z*(I*40 + 20)), I*40 + 20) #end
      cylinder { z*2.0, z*2.16, 0.30 texture { Plaster } } Cover(SlateTile, BlueTiles, 0.15, 0.13)
      Spire(0.42, 2.10, 0.95) sphere { z*3.05, 0.055 texture { Gold } }
      object { ArchWindow(0.05, 0.17) translate y*0.38 translate z*1.35 } rotate z*45 rotate z*-45
      translate <S*(Half + 0.41), -0.44, 0> } #end
    // the room over the passage
    difference {
      box { <-Half - 0.2, -Deep, 0>, <Half + 0.2, -0.22, 1.75> }
      union { cylinder { <0, -3, Spring>, <0, 1, Spring>, Half } box { <-Half, -3, -1>, <Half, 1, Spring> } }
      texture { Mortar }
    }
    union { ArchStones(Half, 0.16, 11) translate <0, -0.20, Spring> }
    #for (I, 0, 3) Stone(<0.30, 0.08, 0.15>, <-0.45 + I*0.30, -0.23, 1.66>, 0) #end
    #for (I, 0, 12)
      #local X = -0.72 + I*0.12; #if (abs(X) > 0.28) Stone(<0.15, 0.08, 0.13>, <X, -0.23, 1.50>, 0) #end
    #end
    object { Block(<-Half - 0.1, -Deep, 1.74>, <Half + 0.1, -0.16, 1.83>, 0.02, 0) texture { Stones[1] } }
    union { Battlement(2*Half - 0.1, 0.12, 0.18, 4) translate <-Half + 0.05, -0.22, 1.82> }
    // the raised grate, open wings of the door
    #for (I, 0, 6)
      box {
        <-0.52 + I*0.173 - 0.016, -0.42, Spring + 0.12>, <-0.52 + I*0.173 + 0.016, -0.39, Spring + 0.62>
        texture { Iron }
      }
      cone {
        <-0.52 + I*0.173, -0.405, Spring + 0.12>, 0.028, <-0.52 + I*0.173, -0.405, Spring + 0.02>, 0 texture { Iron }
      }
    #end
    #for (I, 0, 1)
      box { <-0.56, -0.43, Spring + 0.2 + I*0.18>, <0.56, -0.40, Spring + 0.23 + I*0.18> texture { Iron } }
    #end
    // the shield of the house
    object { Shield(0.19, RaceColour) translate <0, -0.14, 1.62> }
    #for (S, -1, 1, 2)
      object { Pennant(0.26, 0.62, RaceColour) rotate z*S*-8 translate <S*(Half + 0.41), 0.0, 1.22> }
      object { Lantern(0.01) scale 1.2 translate <S*(Half + 0.12), 0.0, 0.95> }
    #end
    rotate z*-45 }
  // the side walls run back to the gate towers
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
}
