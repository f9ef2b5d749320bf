// make: size=200x360
#declare Race = "orcs";
#include "kit.inc"
TowerFrame()
#declare Tip = RowHeight(0, 0, 20/H); #declare Red = TileFamily(<0.50, 0.18, 0.14>, 1.3);
union {
  StoneBox(<-0.455, -0.455, 0>, <0.455, 0.455, 0.42>)
  #for (I, 0, 6)
    #local P = -0.36 + I*0.12;
    cylinder { <P, 0.36, 0.4>, <P*0.94, 0.34, 1.20>, 0.062 texture { Pick(Timbers) rotate y*90 } }
    cylinder { <0.36, P, 0.4>, <0.34, P*0.94, 1.20>, 0.062 texture { Pick(Timbers) rotate y*90 } }
  #end
  box { <-0.33, -0.33, 0.3>, <0.33, 0.33, 1.23> texture { Dark } }
  #for (K, 0, 1)
    Beam(<-0.43, 0.40, 0.64 + K*0.44>, <0.43, 0.40, 0.64 + K*0.44>, 0.06, 0.08)
    Beam(<0.40, -0.43, 0.64 + K*0.44>, <0.40, 0.43, 0.64 + K*0.44>, 0.06, 0.08)
  #end
  object { Block(<-0.45, -0.45, 1.20>, <0.45, 0.45, 1.28>, 0.02, 0.01) texture { Pick(Planks) } }
  #for (I, 0, 6)
    #local P = -0.39 + I*0.13; object { Stake(0.32 + 0.05*mod(I, 2), 0.05, 0) translate <P, 0.40, 1.26> }
    object { Stake(0.32 + 0.05*mod(I, 2), 0.05, 0) translate <0.40, P, 1.26> }
  #end
  #for (I, 0, 1)
    #for (K, 0, 1) Pole(<-0.3 + I*0.6, -0.3 + K*0.6, 1.23>, <-0.3 + I*0.6, -0.3 + K*0.6, 1.72>, 0.04) #end
  #end
  Cover(SlateTile, Red, 0.14, 0.12) HipRoof(<-0.43, -0.43, 0>, <0.43, 0.43, 0>, 1.66, Tip - 1.74, 0.43, 0)
  cone { z*(Tip - 0.14), 0.05, z*Tip, 0.018 Plain(<0.92, 0.87, 0.74>) }
  object { Skull(0.24) rotate z*90 translate <0, 0.42, 0.84> } object { Skull(0.24) translate <0.42, 0, 0.84> }
}
