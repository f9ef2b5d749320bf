// make: size=400x360
#declare Race = "dwarves";
#include "kit.inc"
#include "walls.inc"
GateFrame()
#declare Bronze = TileFamily(<0.56, 0.36, 0.18>, 1.2);
union {
  object { RaceWall(3, -1) translate x*-1.5 } object { RaceWall(3, 1) rotate z*-90 translate y*-1.5 }
  // two square bastions under one stepped lintel
  union {
    #for (S, -1, 1, 2)
      union {
        StoneBox(<-0.38, -0.9, 0>, <0.38, 0, 0.45>) StoneBox(<-0.34, -0.86, 0.45>, <0.34, -0.04, 1.85>)
        object { Block(<-0.40, -0.92, 1.84>, <0.40, 0.02, 1.98>, 0.03, 0) texture { Stones[1] } }
      Cover(SlateTile, Bronze, 0.17, 0.15) HipRoof(<-0.38, -0.88, 0>, <0.38, -0.02, 0>, 1.96, 0.60, 0.38, 0)
      sphere { <0, -0.45, 2.58>, 0.06 texture { Gold } }
      box { <-0.07, -0.03, 1.15>, <0.07, 0.0, 1.45> texture { Glow } }
      #for (K, -1, 1, 2) Stone(<0.07, 0.1, 0.36>, <K*0.11, -0.02, 1.3>, 0) #end
      object { Pennant(0.26, 0.55, RaceColour) translate <0, 0.0, 1.06> } translate <S*0.98, 0, 0> } #end
    StoneBox(<-0.66, -0.8, 1.28>, <0.66, -0.12, 1.78>)
    object { Block(<-0.72, -0.85, 1.16>, <0.72, -0.08, 1.30>, 0.03, 0) texture { Stones[1] } }
    object { Block(<-0.70, -0.85, 1.76>, <0.70, -0.06, 1.88>, 0.03, 0) texture { Stones[1] } }
    #for (S, -1, 1, 2)
      intersection {
        box { <-0.2, -0.7, 0.9>, <0.2, -0.12, 1.2> } plane { <S*1, 0, -1>, -0.66 } translate x*S*0.46
        texture { Pick(Stones) }
      }
    #end
    // crossed hammers, a raised bronze grate
    #for (S, -1, 1, 2)
      union {
        object { Block(<-0.035, -0.03, -0.24>, <0.035, 0.03, 0.20>, 0.01, 0) texture { Pick(Planks) } }
        object { Block(<-0.14, -0.05, 0.14>, <0.14, 0.05, 0.28>, 0.02, 0) texture { Gold } } rotate y*S*40
        translate <S*0.02, -0.04, 1.50>
      }
    #end
    #for (I, 0, 7)
      box { <-0.56 + I*0.16 - 0.02, -0.45, 0.86>, <-0.56 + I*0.16 + 0.02, -0.41, 1.2> texture { Gold } }
    #end
    box { <-0.6, -0.46, 0.98>, <0.6, -0.40, 1.03> texture { Gold } }
    rotate z*-45 }
}
