// make: size=200x360
// A pale tree stands watch in the hedge, with a gallery around its trunk. Walls hide half of its foot.
#declare Race = "elves";
#include "kit.inc"
#include "walls.inc"
#include "../buildings/_elves.inc"
TowerFrame()
#declare Tip = RowHeight(0, 0, 20/H);
#declare Path = array[4] { z*0.3, <0.02, -0.02, 0.7>, <-0.02, 0.02, 1.1>, z*1.75 };
#declare Widths = array[4] { 0.30, 0.24, 0.20, 0.15 };
union {
  // the hedge swells around it
  StoneBox(<-0.44, -0.44, 0>, <0.44, 0.44, 0.16>)
  box { <-0.33, -0.33, 0.1>, <0.33, 0.33, 0.92> texture { HedgeGreen[2] } }
  #for (K, 0, 1)
    #for (R, 0, 4) #for (I, 0, 3)
      #local P = <-0.30 + I*0.20 + Roll(-0.02, 0.02), 0.31, 0.24 + R*0.18>;
      Puff((K ? <P.y, P.x, P.z> : P), Roll(0.135, 0.16), HedgeGreen)
      #local Q = <P.x + Roll(0, 0.16), 0.455, P.z + Roll(-0.06, 0.10)>;
      sphere { (K ? <Q.y, Q.x, Q.z> : Q), 0.022 Plain((mod(I + R, 3) ? <0.98, 0.95, 0.92> : <0.98, 0.72, 0.82>)) }
    #end #end
  #end
  union {
    Grow(Path, Widths, 6, 0.10)
    #for (I, 0, 2)
      #local C = array[3] { <-0.40, 0.45, 0>, <0.45, 0.45, 0>, <0.45, -0.40, 0> };
      Bough(C[I]*0.95 + z*0.06, C[I]*1.02 + z*0.75, C[I]*0.62 + z*1.14, 0.075, 0.05)
    #end
    texture { PaleBark }
  }
  object { Deck(0.48, 0.22) translate z*1.20 }
  Foliage(<0.31, 0.57, 0.25>, <0.97, 0.94, 0.90>)
  Cloud(z*1.74, <0.48, 0.48, 0.23>) Cloud(z*1.88, <0.27, 0.27, 0.16>)
  object { LeafShield(0.19) ToViewer(<0.36, 0.36, 1.78>) }
  #for (S, -1, 1, 2) object { Drop(<0.10 + S*0.28, 0.10 - S*0.28, 1.66>, 0.10, 0.06, Candle) } #end
  cone { z*(Tip - 0.30), 0.05, z*Tip, 0.018 texture { Gold } }
}
