// make: size=512x448
#include "kit.inc"
BuildingFrame()
#declare Rocks = StoneFamily(<0.60, 0.55, 0.50>, 1.0)
#macro Rock(Size, P) Boulder(Size*1.15, P, Rocks) #end
#declare Peak = TopHeight(-0.72, -0.72);
union {
  Plot(1.38, Earth) Rim(1.38, 30)
  // the hill: boulders heaped to a peak, green on its shoulders
  #for (J, 0, 7) #local T = J/7; #local Rad = 1.02*(1 - T*0.93); #local N = ceil(Rad*13);
    #for (I, 0, N) #local A = radians(360*I/N + J*23); #local S = 0.50 - T*0.14;
      #local P = <-0.38 + cos(A)*Rad*0.92 - T*0.30, -0.42 + sin(A)*Rad*0.80 - T*0.26, 0.12 + T*(Peak - 0.26)>;
      #if (P.x > -1.14 & P.y > -1.14 & !(P.y > 0.02 & abs(P.x - 0.0) < 0.36 & P.z < 0.62)) Rock(<S, S*0.9, S*0.8>, P) #end #end #end
  box { <-1.0, -1.0, 0>, <0.25, 0.05, Peak*0.62> texture { Rocks[6] } }
  #for (I, 0, 13) #local T = Roll(0.3, 0.75); #local A = radians(Roll(-20, 120)); Tuft(<-0.38 + cos(A)*(1.1 - T)*0.9 - T*0.3, -0.42 + sin(A)*(1.1 - T)*0.85 - T*0.26, 0.25 + T*(Peak - 0.2)>, 0.13) #end
  // the gallery
  box { <-0.27, 0.1, 0.03>, <0.27, 0.46, 0.66> texture { Dark } }
  #for (K, 0, 1) #for (S, -1, 1, 2) Beam(<S*0.30, 0.52 - K*0.3, 0.03>, <S*0.27, 0.52 - K*0.3, 0.68>, 0.11, 0.11) #end Beam(<-0.44, 0.53 - K*0.3, 0.72>, <0.44, 0.53 - K*0.3, 0.72>, 0.13, 0.13) #end
  #for (I, 0, 4) Bar(<-0.38 + I*0.19, 0.14, 0.81>, <-0.38 + I*0.19, 0.64, 0.78>, 0.18, 0.045, Planks) #end
  object { Lantern(0.01) scale 1.3 translate <0.36, 0.54, 0.64> }
  // rails and a full cart
  #for (I, 0, 6) Bar(<-0.2, 0.34 + I*0.15, 0.045>, <0.2, 0.34 + I*0.15, 0.045>, 0.06, 0.03, Timbers) #end
  #for (S, -1, 1, 2) box { <S*0.12 - 0.014, 0.2, 0.05>, <S*0.12 + 0.014, 1.31, 0.085> texture { Iron } } #end
  union {
    object { Block(<-0.19, -0.24, 0.1>, <0.19, 0.24, 0.36>, 0.02, 0.01) texture { Pick(Planks) } } #for (I, 0, 1) box { <-0.2, -0.2 + I*0.3, 0.09>, <0.2, -0.1 + I*0.3, 0.37> texture { Iron } } #end
    #for (S, -1, 1, 2) #for (I, -1, 1, 2) object { Wheel(0.075) rotate z*90 translate <S*0.14, I*0.14, 0.085> } #end #end
    #for (I, 0, 12) object { Rubble[mod(I, 6)] scale Roll(0.09, 0.14) rotate <Roll(0, 90), Roll(0, 90), 0> translate <Roll(-0.12, 0.12), Roll(-0.17, 0.17), 0.38 + Roll(0, 0.05)> texture { Gold } } #end
    translate <0, 0.86, 0.02> }
  // the smelter beside it
  StoneBox(<0.62, -0.62, 0.03>, <1.16, -0.08, 0.62>) ChimneyAt(0.62, 0.20, -0.46, 0.5, 0.26)
  #local G = <0.9, -0.07, 0.06>; cylinder { G + z*0.14, G + <0, 0.02, 0.14>, 0.12 texture { Glow } } union { ArchStones(0.12, 0.09, 6) translate G + z*0.14 }
  Stone(<0.66, 0.66, 0.08>, <0.89, -0.35, 0.65>, 0)
  // ore, tools
  #for (I, 0, 16) object { Rubble[mod(I, 6)] scale Roll(0.09, 0.16) rotate <Roll(0, 90), Roll(0, 90), 0> translate <0.85 + Roll(-0.2, 0.2), 0.62 + Roll(-0.17, 0.17), 0.07 + Roll(0, 0.07)> #if (mod(I, 3)) texture { Pick(Rocks) } #else texture { Gold } #end } #end
  object { Barrel(0.23) translate <-0.66, 0.98, 0.03> } object { Crate(0.24) translate <-0.95, 0.92, 0.03> } object { Crate(0.17) translate <-0.92, 0.92, 0.27> }
  Bar(<-0.48, 0.72, 0.04>, <-0.40, 0.60, 0.5>, 0.03, 0.03, Planks) object { Block(<-0.17, -0.02, -0.025>, <0.17, 0.02, 0.025>, 0.01, 0) texture { Iron } translate <-0.40, 0.60, 0.5> }
}
