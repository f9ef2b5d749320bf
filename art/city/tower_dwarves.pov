// make: size=258x464
#declare Race = "dwarves";
#include "kit.inc"
StandingFrame(2.083, 0.47) Daylight(false)
#declare Tip = RowHeight(0, 0, 20/H); #declare Bronze = TileFamily(<0.56, 0.36, 0.18>, 1.2);
union {
  StoneBox(<-0.455, -0.455, 0>, <0.455, 0.455, 0.36>) StoneBox(<-0.40, -0.40, 0.36>, <0.40, 0.40, 1.18>)
  #for (I, 0, 1)
    object { Block(<-0.42, -0.42, 0.62 + I*0.47>, <0.42, 0.42, 0.69 + I*0.47>, 0.01, 0) texture { Iron } }
  #end
  object { Block(<-0.46, -0.46, 1.18>, <0.46, 0.46, 1.32>, 0.03, 0) texture { Stones[1] } }
  #for (I, 0, 2)
    #local P = -0.36 + I*0.36; Stone(<0.22, 0.12, 0.2>, <P, 0.39, 1.41>, 0) Stone(<0.12, 0.22, 0.2>, <0.39, P, 1.41>, 0)
    Stone(<0.22, 0.12, 0.2>, <P, -0.39, 1.41>, 0) Stone(<0.12, 0.22, 0.2>, <-0.39, P, 1.41>, 0)
  #end
  box { <-0.29, -0.29, 1.28>, <0.29, 0.29, 1.6> texture { Pick(Stones) } } Cover(SlateTile, Bronze, 0.14, 0.12)
  HipRoof(<-0.38, -0.38, 0>, <0.38, 0.38, 0>, 1.56, Tip - 1.6, 0.38, 0)
  cone { z*(Tip - 0.12), 0.05, z*Tip, 0.02 texture { Gold } }
  #for (K, 0, 1)
    union {
      box { <-0.07, 0, 0>, <0.07, 0.05, 0.26> texture { Glow } }
      #for (S, -1, 1, 2) Stone(<0.06, 0.1, 0.32>, <S*0.10, 0.02, 0.13>, 0) #end
      Stone(<0.3, 0.11, 0.08>, <0, 0.02, 0.31>, 0) #if (K) OnRight(<0.41, 0, 0.73>) #else OnLeft(<0, 0.41, 0.73>) #end
    }
  #end
}
