// make: size=200x360
// Sharpened trunks lashed together; a hide keeps the rain off the lookout, a beast's skull looks out with him.
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
TowerFrame()
#declare Tip = RowHeight(0, 0, 20/H);
union {
  cone { 0, 0.36, z*1.2, 0.30 texture { Dark } }
  #for (I, 0, 13)
    #local A = I*360/14;
    Spike(vrotate(<0.405, 0, -0.02>, z*A), vrotate(<0.345, 0, Roll(1.32, 1.46)>, z*(A + Roll(-4, 4))),
        0.092*Roll(0.92, 1.1))
  #end
  #for (I, 0, 1) #for (K, 0, 2)
    torus { 0.485 - I*0.030, 0.022 rotate x*(90 + Roll(-2, 2)) translate z*(0.30 + I*0.72 + K*0.040) texture { Rope } }
  #end #end
  // the skull stands above the wall's stakes, beside tusks that fend off ladders
  object { BeastSkull(0.37) rotate z*45 translate <0.22, 0.22, 1.15> }
  #for (K, 0, 1) union { HideShield(0.17, (K ? Turquoise : WarRed)) translate <0, 0.47, 0.66> rotate z*-90*K } #end
  #for (S, -1, 1, 2)
    Tusk(<0.12 + S*0.29, 0.12 - S*0.29, 1.00>, <S*0.50, -S*0.50, 1.02>, <S*0.43, -S*0.43, 1.53>, 0.062)
  #end
  #for (I, 0, 3) Pole(vrotate(<0.26, 0, 1.2>, z*I*90), vrotate(<0.30, 0, 1.78>, z*I*90), 0.032) #end
  object { Canopy(0.47, 0.42, RedHides) translate z*1.70 }
  cone { z*1.9, 0.05, z*Tip, 0.018 texture { Ivory } }
}
