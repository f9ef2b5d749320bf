// make: size=100x160
#include "kit.inc"
// A low, loose clump: many stand side by side along a bank, so there is air between the stalks and above them.
StandingFrame(1.6, 0.22) Daylight(true)
#declare Reed = Greens(<0.40, 0.58, 0.20>)
union {
  #for (I, 0, 8)
    #local A = radians(I*137.5); #local Out = 0.075*sqrt(I); #local P = <cos(A), sin(A), 0>*Out;
    #local High = Roll(0.34, 0.66); #local Q = P*1.35 + <Roll(-0.05, 0.05), Roll(-0.05, 0.05), High>;
    Limb(P, 0.013, (P + Q)/2 + z*0.02, 0.011) Limb((P + Q)/2 + z*0.02, 0.011, Q, 0.006)
    #if (mod(I, 5) = 0) object { Limb(P + (Q - P)*0.78, 0.026, P + (Q - P)*0.96, 0.026) Plain(<0.46, 0.27, 0.13>) } #end
  #end
  #for (I, 0, 4)
    #local A = radians(I*72 + 10);
    object {
      Blades scale Roll(0.20, 0.30)*<0.9, 0.9, 1> rotate z*I*50 translate <cos(A), sin(A), 0>*0.17 texture { Pick(Reed) }
    }
  #end
  Plain(<0.44, 0.58, 0.24>)
}
