// make: size=320x320
#include "kit.inc"
MapFrame(1.5)
#declare Brown = PaverFamily(<0.56, 0.47, 0.40>, 1);
#macro Nugget(P, S)
  object { Boulders[floor(Roll(0, 4.99))] scale S rotate <Roll(0, 90), Roll(0, 90), 0> translate P texture { Gold } }
#end
union {
  Patch(1.5, Earth)
  #local B = array[7][2] {
    { <1.2, 1.1, 1.6>, <-0.50, -0.55, 0.55> }, { <0.95, 0.9, 1.15>, <0.42, -0.80, 0.38> },
    { <0.9, 0.9, 1.0>, <-0.95, 0.18, 0.32> }, { <0.7, 0.7, 0.75>, <0.95, -0.35, 0.2> },
    { <0.75, 0.7, 0.7>, <-0.12, -0.05, 0.22> }, { <0.5, 0.5, 0.45>, <-0.6, 0.78, 0.12> },
    { <0.4, 0.4, 0.35>, <1.15, 0.25, 0.1> }
  };
  #for (I, 0, 6) Boulder(B[I][0], B[I][1], Brown) #end
  // veins that break through
  #for (I, 0, 25)
    #local K = mod(I, 6); #local A = radians(Roll(-15, 105)); #local T = radians(Roll(15, 70));
    Nugget(B[K][1] + <cos(A)*cos(T), sin(A)*cos(T), sin(T)>*B[K][0]*0.47, Roll(0.07, 0.14))
  #end
  // a full cart and a heap
  union {
    object { Block(<-0.36, -0.24, 0.16>, <0.36, 0.24, 0.5>, 0.03, 0.01) texture { Pick(Planks) } }
    #for (I, 0, 1) box { <-0.28 + I*0.42, -0.25, 0.15>, <-0.14 + I*0.42, 0.25, 0.51> texture { Iron } } #end
    #for (S, -1, 1, 2) #for (I, -1, 1, 2) object { Wheel(0.13) translate <I*0.2, S*0.25, 0.13> } #end #end
    #for (I, 0, 22) Nugget(<Roll(-0.26, 0.26), Roll(-0.16, 0.16), 0.52 + Roll(0, 0.10)>, Roll(0.09, 0.13)) #end
    rotate z*-8 translate <0.55, 0.55, 0.04>
  }
  #for (I, 0, 12) Nugget(<0.05 + Roll(-0.2, 0.2), 1.05 + Roll(-0.16, 0.16), 0.08>, Roll(0.06, 0.11)) #end
}
