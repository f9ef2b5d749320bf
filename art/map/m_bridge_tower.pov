// make: size=160x320
#include "kit.inc"
StandingFrame(1.1, 0.52) Daylight(false)
// The holder's pennant hangs on the pole, between the top edge and row 0.2.
#declare Foot = Seen(0.48, 0.20, 0.03); #declare Tip = Seen(0.48, 0.012, 0.03);
union {
  StoneBox(<-0.51, -0.51, 0>, <0.51, 0.51, 0.35>) StoneBox(<-0.45, -0.45, 0.35>, <0.45, 0.45, Foot.z - 0.36>)
  #for (I, 0, 3)
    #local P = -0.38 + I*0.25; Stone(<0.11, 0.15, 0.18>, <P, 0.46, Foot.z - 0.44>, 0)
    Stone(<0.15, 0.11, 0.18>, <0.46, P, Foot.z - 0.44>, 0)
  #end
  object { Block(<-0.52, -0.52, Foot.z - 0.36>, <0.52, 0.52, Foot.z - 0.24>, 0.02, 0) texture { Stones[1] } }
  #for (S, -1, 1, 2)
    union { Battlement(1.02, 0.11, 0.2, 4) translate <-0.51, S*0.45, Foot.z - 0.25> }
    union { Battlement(1.02, 0.11, 0.2, 4) rotate z*-90 translate <S*0.45, 0.51, Foot.z - 0.25> }
  #end
  cylinder { Foot - z*0.3, Tip, 0.035 texture { Pick(Timbers) } } Stone(<0.2, 0.2, 0.12>, Foot - z*0.2, 0)
  object { ArchWindow(0.07, 0.24) OnLeft(<0, 0.46, 1.0>) } object { ArchWindow(0.07, 0.24) OnRight(<0.46, 0, 1.0>) }
  object { ArchWindow(0.07, 0.24) OnLeft(<0, 0.46, 1.8>) } object { ArchWindow(0.07, 0.24) OnRight(<0.46, 0, 1.8>) }
}
