// make: size=1024x523
#include "kit.inc"
#declare Pavers = PaverFamily(<0.74, 0.72, 0.68>, 0.8)
Frame(0.9091, 4.4, (523/2 + 256)/523) Daylight(false)
#declare E = 4.35;
union {
  box { <-E + 0.1, -E + 0.1, -0.02>, <E - 0.1, E - 0.1, 0.012> Cloudy(<0.55, 0.54, 0.48>, 0.2) }
  Flags(<-E + 0.32, -E + 0.32, 0>, <E - 0.32, E - 0.32, 0>, 0.29)
  // a darker band runs round the middle of the square
  #declare Pavers = PaverFamily(<0.60, 0.60, 0.60>, 0.8)
  #for (Side, 0, 3) union { Flags(<-3.55, 3.28, 0.012>, <3.28, 3.55, 0.012>, 0.27) rotate z*Side*90 } #end
  #for (Side, 0, 3)
    union {
      #local P = -E;
      #while (P < E - 0.02)
        #local Q = P + Roll(0.4, 0.6); #if (E - Q < 0.3) #local Q = E; #end
        Paver(<Q - P - 0.02, 0.28, 0.07>, <(P + Q)/2, E - 0.14, 0.015>, 0) #local P = Q;
      #end
      rotate z*Side*90
    }
  #end
  Tufts(<-E + 0.2, -E + 0.2, 0.02>, <E - 0.2, E - 0.2, 0.02>, 70, 0.07)
}
