// make: size=200x180 cut=stand
#include "kit.inc"
StandingFrame(1.6, 0.37) Daylight(true)
#declare Rocks = StoneFamily(<0.56, 0.54, 0.50>, 1)
union {
  #local R = array[5][2] {
    { <0.85, 0.75, 0.80>, <-0.08, -0.1, 0.30> }, { <0.55, 0.5, 0.5>, <0.30, 0.12, 0.18> },
    { <0.42, 0.42, 0.34>, <-0.22, 0.32, 0.12> }, { <0.5, 0.45, 0.6>, <-0.34, -0.25, 0.3> },
    { <0.22, 0.2, 0.16>, <0.24, 0.38, 0.05> }
  };
  #for (I, 0, 4) object { Boulders[I] scale R[I][0]*0.6 rotate z*I*70 translate R[I][1] texture { Rocks[I] } } #end
  #for (I, 0, 8) Tuft(vrotate(<0.47, 0, 0>, z*(I*42)), 0.16) #end
}
