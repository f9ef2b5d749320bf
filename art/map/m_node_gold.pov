// make: size=320x320
#include "kit.inc"
#include "_mountain.inc"
MapFrame(1.5)
#macro Nugget(P, S)
  object { Boulders[floor(Roll(0, 4.99))] scale S rotate <Roll(0, 90), Roll(0, 90), 0> translate P texture { Gold } }
#end
#declare Hill1 = function(x, y) {
  max(-1, Slab(-0.52, -0.55, 0.28, 1.66), Slab(0.40, -0.84, 0.21, 1.10), Slab(-0.98, 0.12, 0.18, 0.84),
      Slab(0.96, -0.42, 0.15, 0.50), Slab(-0.12, -0.10, 0.15, 0.48), Slab(-0.66, 0.74, 0.09, 0.22))
}
#declare Lode = Massif(Hill1, 1.5, 9, BeddedRock(<0.36, 0.28, 0.23>, <0.55, 0.44, 0.35>), Cloudy(<0.62, 0.51, 0.40>, 0.2))
union {
  Patch(1.5, Earth) object { Lode }
  // Veins run along the beds: each nugget sits where the viewer's eye meets the rock.
  #local Eye = <1, 1, 0.8165>;
  #for (Vein, 0, 4)
    #local Aside = -0.95 + Vein*0.45; #local High = array[5] { 0.42, 0.95, 0.55, 0.72, 0.38 };
    #for (I, 0, 8)
      #local A = Aside + I*0.055; #local Out = <0, 0, 0>;
      #local P = trace(Lode, <A/sqrt(2), -A/sqrt(2), High[Vein] + I*0.035 + Roll(-0.04, 0.04)> + Eye*9, -Eye, Out);
      #if (vlength(Out) > 0 & P.z > 0.1) Nugget(P, Roll(0.08, 0.17)) #end
    #end
  #end
  // a full cart and a heap
  union {
    object { Block(<-0.36, -0.24, 0.16>, <0.36, 0.24, 0.5>, 0.03, 0.01) texture { Pick(Planks) } }
    #for (I, 0, 1) box { <-0.28 + I*0.42, -0.25, 0.15>, <-0.14 + I*0.42, 0.25, 0.51> texture { Iron } } #end
    #for (S, -1, 1, 2) #for (I, -1, 1, 2) object { Wheel(0.13) translate <I*0.2, S*0.25, 0.13> } #end #end
    #for (I, 0, 22) Nugget(<Roll(-0.26, 0.26), Roll(-0.16, 0.16), 0.52 + Roll(0, 0.10)>, Roll(0.09, 0.13)) #end
    rotate z*-8 translate <0.20, 0.80, 0.04>
  }
  #for (I, 0, 12) Nugget(<0.85 + Roll(-0.2, 0.2), 0.45 + Roll(-0.16, 0.16), 0.08>, Roll(0.07, 0.13)) #end
}
