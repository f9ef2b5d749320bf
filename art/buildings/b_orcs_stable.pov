// make: size=512x400
// The great wolves live in a den that looks like one of them.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Pelts = Hides(<0.50, 0.50, 0.56>)
#declare Pale = Plain(<0.80, 0.79, 0.80>)
// A dome of pelts with ears, eyes and a muzzle over its door, looking along +x
#macro WolfDen(R)
  union {
    #local L = array[13][3];
    #for (I, 0, 12)
      #local D = vrotate(x, z*I*30);
      #local L[I][0] = D*R; #local L[I][1] = D*R*1.02 + z*R*0.92; #local L[I][2] = D*R*0.10 + z*R*1.02;
    #end
    Sewn(L, 9, 3, <0, 0, R*0.2>, 0.02, Pelts)
    #for (I, 0, 90)
      #local A = Roll(0, 360); #local B = Roll(8, 62); #local D = vrotate(vrotate(x, -y*B), z*A);
      cone { D*R*<0.98, 0.98, 0.98>, R*0.07, D*R*1.06 - z*R*0.16, 0.004 texture { Pick(Pelts) } }
    #end
    #for (S, -1, 1, 2)
      cone { <0.05, S*0.46, 0.78>*R, R*0.26, <-0.05, S*0.66, 1.52>*R, 0.01 texture { Pelts[2] } }
      cone { <0.15, S*0.46, 0.80>*R, R*0.17, <0.01, S*0.645, 1.40>*R, 0.01 Plain(<0.80, 0.48, 0.44>) }
      sphere { 0, R*0.135 scale <0.7, 1.1, 0.85> translate <0.80, S*0.34, 0.70>*R Plain(<1.0, 0.78, 0.20>) }
      sphere { <0.90, S*0.33, 0.70>*R, R*0.055 texture { Dark } }
      object {
        Block(<-0.10, -0.20, -0.04>*R, <0.12, 0.20, 0.06>*R, 0.03, 0) texture { Pelts[2] } rotate x*S*24
        translate <0.86, S*0.36, 0.83>*R
      }
      #for (I, 0, 2)
        cone {
          <1.08 + I*0.15, S*(0.25 - I*0.035), 0.44>*R, R*0.045,
          <1.08 + I*0.15, S*(0.25 - I*0.035), (I = 2 ? 0.16 : 0.30)>*R, 0.004 texture { Ivory }
        }
      #end
      #for (I, 0, 3)
        cone {
          <0.74 - I*0.05, S*(0.60 + I*0.07), 0.50 - I*0.07>*R, R*0.12,
          <0.80 - I*0.08, S*(0.92 + I*0.05), 0.36 - I*0.08>*R, 0.01 texture { Pale }
        }
      #end
    #end
    sphere { 0, 1 scale <0.52, 0.30, 0.21>*R translate <0.98, 0, 0.55>*R texture { Pale } }
    sphere { 0, R*0.115 scale <0.8, 1.2, 0.85> translate <1.47, 0, 0.60>*R texture { Dark } }
    cylinder { x*R*0.4, x*R*1.01, R*0.40 scale <1, 1, 1.0> texture { Dark } }
    #for (I, 0, 5)
      cone {
        vrotate(<0.98, 0.0, 0>, 0)*R + <0, (I - 2.5)*0.12*R, 0>, R*0.045, <1.0, (I - 2.5)*0.12, 0.17>*R,
        0.003 texture { Ivory }
      }
    #end
  }
#end
union {
  Camp(1.38, Trodden)
  object { WolfDen(0.80) rotate z*52 translate <-0.16, -0.50, 0.03> }
  // the run, with two that came out
  object { Wolf() scale 0.56 rotate z*18 translate <-0.74, 0.72, 0.03> }
  object { Wolf() scale 0.54 rotate z*-24 translate <0.80, 0.84, 0.03> }
  Palisade(<-1.26, 0.0, 0.03>, <-1.26, 1.2, 0.03>, 0.34, 0.05)
  Palisade(<-1.2, 1.25, 0.03>, <-0.10, 1.25, 0.03>, 0.32, 0.05)
  union { Bones(0.26, 14) translate <0.16, 0.98, 0.03> } object { Skull(0.2) rotate z*30 translate <0.10, 1.05, 0.03> }
  // saddles on a bar, meat on a pole
  object { Totem(TopHeight(1.0, -1.04), 50) translate <1.0, -1.04, 0> }
  Beam(<0.98, -0.62, 0.36>, <0.98, -0.02, 0.36>, 0.08, 0.08)
  #for (I, 0, 1)
    Beam(<0.98, -0.6 + I*0.55, 0>, <0.98, -0.6 + I*0.55, 0.36>, 0.07, 0.07)
    sphere { 0, 0.15 scale <1, 0.8, 0.6> translate <0.98, -0.45 + I*0.28, 0.40> Cloth((I ? Turquoise : WarRed)) }
  #end
}
