// make: size=384x384
#include "kit.inc"
#declare Dice = seed(5);
Frame(1.75, 0, 0.70) Daylight(true)
union {
  object { Mountain(1.35, 1.6, Turf, Cliff) }
  #for (I, 0, 13)
    #local A = radians(I*26 + Roll(-8, 8));
    Boulder(<0.24, 0.22, 0.22>*Roll(0.6, 1.4), <cos(A), sin(A), 0.03>*Roll(0.80, 0.92), Rocks)
  #end
  #for (I, 0, 10)
    #local A = radians(I*36 + 12);
    object { Conifer(Roll(0.28, 0.42), PineGreen) translate <cos(A), sin(A), 0>*Roll(0.80, 0.90) }
  #end
}
