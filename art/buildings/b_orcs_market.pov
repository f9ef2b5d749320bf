// make: size=512x384
// Under torn sails on crooked poles lies whatever was traded, found or taken.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
// A sail from the high poles A and B down to C and D, with its poles
#macro Sail(A, B, C, D, Family)
  #local L = array[4][3];
  #for (I, 0, 3)
    #local T = I/3; #local Foot = A + (B - A)*T; #local Top = D + (C - D)*T;
    #local L[I][0] = Top; #local L[I][2] = Foot; #local L[I][1] = (Foot + Top)/2 - z*0.10;
  #end
  Sewn(L, 4, 3, <0, 0, -6>, 0.05, Family)
  #for (I, 0, 3)
    #local P = array[4] { A, B, C, D };
    cone {
      P[I]*<1, 1, 0> + <Roll(-0.06, 0.06), Roll(-0.06, 0.06), 0>, 0.036, P[I]*1 + z*Roll(0.10, 0.26),
      0.024 texture { Pick(Timbers) }
    }
  #end
#end
#macro Carpet(P, Wide, Long, C, Trim, Turn)
  union {
    object { Block(<-Wide/2, -Long/2, 0>, <Wide/2, Long/2, 0.022>, 0.008, 0.01) Cloth(C) }
    #for (S, -1, 1, 2)
      box { <-Wide*0.42, S*Long*0.40 - 0.018, 0>, <Wide*0.42, S*Long*0.40 + 0.018, 0.027> Plain(Trim) }
      box { <S*Wide*0.38 - 0.015, -Long*0.40, 0>, <S*Wide*0.38 + 0.015, Long*0.40, 0.027> Plain(Trim) }
    #end
    #for (I, -1, 1) box { <-0.05, -0.05, 0>, <0.05, 0.05, 0.028> rotate z*45 translate y*I*Long*0.23 Plain(Trim) } #end
    rotate z*Turn translate P
  }
#end
union {
  Camp(1.38, Trodden)
  Sail(<-0.84, -0.84, 0.62>, <-0.02, -0.80, 0.54>, <0.02, -0.10, 0.40>, <-0.86, -0.12, 0.44>, PurpleHides)
  Sail(<0.22, -1.10, 0.62>, <1.14, -1.06, 0.74>, <1.14, -0.34, 0.48>, <0.24, -0.36, 0.42>, OchreHides)
  Sail(<-1.12, 0.06, 0.76>, <-0.26, 0.06, 0.64>, <-0.26, 0.82, 0.42>, <-1.14, 0.86, 0.48>, TurquoiseHides)
  Sail(<0.36, 0.06, 0.70>, <1.14, 0.08, 0.66>, <1.14, 0.74, 0.44>, <0.38, 0.76, 0.42>, RedHides)
  // wares
  Carpet(<-0.78, 1.10, 0.03>, 0.34, 0.62, WarRed, Ochre, 90)
  Carpet(<0.06, 0.62, 0.03>, 0.40, 0.74, Purple, BonePaint, 4)
  Carpet(<0.08, -0.05, 0.03>, 0.34, 0.4, Turquoise, Ochre, -8)
  #declare Clays = array[4] { <0.78, 0.42, 0.27>, Turquoise, Purple, Ochre };
  #declare Fruits = array[5] {
    <0.86, 0.20, 0.14>, <0.95, 0.62, 0.16>, <0.50, 0.66, 0.22>, <0.98, 0.82, 0.30>, <0.56, 0.26, 0.54>
  };
  #for (I, 0, 4)
    object { Basket(0.30, Fruits[I]) translate <-1.02 + I*0.22, 0.92 - 0.02*I + 0.0, 0.03> }
    object { Basket(0.28, Fruits[mod(I + 2, 5)]) translate <0.30 + I*0.21, -0.20, 0.03> }
  #end
  #for (I, 0, 3) object { Pot(Roll(0.22, 0.32), Clays[I]) translate <0.48 + I*0.20, 0.92 + 0.05*mod(I, 2), 0.03> } #end
  object { Pot(0.34, <0.78, 0.42, 0.27>) translate <1.10, 1.10, 0.03> }
  object { Crate(0.22) translate <0.45, 1.16, 0.03> } object { Sack(0.26, Linen) translate <0.74, 1.18, 0.03> }
  object { HideShield(0.16, Ochre) rotate x*-20 translate <-0.20, 1.14, 0.18> }
  object { Goblin(3) scale 0.42 rotate z*50 translate <0.24, 1.02, 0.03> }
  object { OrcInfantry() scale 0.33 rotate z*80 translate <-0.02, 0.30, 0.03> }
  // a high pole from which ropes with rags run over the place
  #declare Q = <-1.05, 0.98, 0>; #declare High = TopHeight(Q.x, Q.y); object { Totem(High, 50) translate Q }
  #declare Ends = array[3] { <0.24, -1.10, 0.78>, <1.16, -1.04, 0.90>, <1.15, 0.10, 0.82> };
  #for (I, 0, 2) Garland(Q + z*(High - 0.52), Ends[I], 0.24) #end
}
