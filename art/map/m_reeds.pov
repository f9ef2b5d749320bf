// make: size=170x160
#include "kit.inc"
// A low, loose clump: many stand along a bank, so there is air between the stalks and above them.
StandingFrame(1.6, 0.30) Daylight(true)
#declare Reed = Greens(<0.40, 0.58, 0.20>)
union {
  #for (I, 0, 15)
    #local A = radians(I*137.5); #local Out = 0.09*sqrt(I); #local P = <cos(A), sin(A), 0>*Out;
    #local Lean = P*Roll(0.1, 0.4) + <Roll(-0.04, 0.04), Roll(-0.04, 0.04), 0>; #local High = Roll(0.42, 0.72) - 0.5*Out;
    #local Q = P + Lean + z*High;
    Limb(P, 0.013, (P + Q)/2 + z*0.02, 0.011) Limb((P + Q)/2 + z*0.02, 0.011, Q, 0.006)
    #if (mod(I, 4) = 0)
      object { Limb(P + (Q - P)*0.78, 0.026, P + (Q - P)*0.96, 0.026) Plain(<0.46, 0.27, 0.13>) }
    #end
  #end
  #for (I, 0, 8)
    #local A = radians(I*40 + 10);
    object {
      Blades scale Roll(0.24, 0.36)*<0.9, 0.9, 1> rotate z*I*50 translate <cos(A), sin(A), 0>*(mod(I, 2) ? 0.34 : 0.14)
      texture { Pick(Reed) }
    }
  #end
  Plain(<0.44, 0.58, 0.24>)
}
