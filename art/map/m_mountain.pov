// make: size=384x384
#include "kit.inc"
Frame(2.02, 0, 0.715) Daylight(true)
union {
  object { Mountain(1.70, 0.95, Turf, Cliff) }
  #for (I, 0, 13)
    #local A = radians(I*26 + Roll(-8, 8));
    Boulder(<0.22, 0.2, 0.2>*Roll(0.6, 1.3), <cos(A), sin(A), 0.03>*Roll(0.80, 0.90), Rocks)
  #end
  #for (I, 0, 8)
    #local A = radians(I*40 + 12);
    object { Conifer(Roll(0.24, 0.34), PineGreen) translate <cos(A), sin(A), 0>*Roll(0.84, 0.90) }
  #end
}
