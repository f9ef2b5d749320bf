// make: size=200x180 cut=stand
// Something large lay down here.
#declare Race = "orcs";
#include "kit.inc"
#include "../buildings/_orcs.inc"
StandingFrame(1.6, 0.45) Daylight(true)
union {
  #for (I, 0, 5)
    #local X = -0.50 + I*0.15; #local High = 0.44 + 0.16*sin(pi*(I + 0.6)/6);
    #for (S, -1, 1, 2)
      Tusk(<X, S*0.03, High>, <X - 0.02, S*0.50, High*1.05>, <X + 0.05, S*0.30, -0.02>, 0.042)
    #end
  #end
  #for (I, 0, 9)
    #local P = <-0.62 + I*0.105, 0, 0.40 + 0.19*sin(pi*I/8)>;
    sphere { P, 0.052 texture { Ivory } } cone { P, 0.035, P + <-0.03, 0, 0.11>, 0.006 texture { Ivory } }
  #end
  object { BeastSkull(0.41) rotate z*45 translate <0.38, 0.12, -0.02> }
  #for (I, 0, 6) Tuft(<Roll(-0.6, 0.4), Roll(0.3, 0.5), 0>, 0.10) #end scale 0.88
}
