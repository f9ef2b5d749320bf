// make: size=200x160
#include "kit.inc"
StandingFrame(1.6, 0.36) Daylight(true)
// Round heads in the sun over a dark skirt, with blossoms: small on the map, it must still look like leaves.
#declare Sunny = Greens(<0.52, 0.70, 0.24>);
union {
  #for (I, 0, 6)
    #local A = radians(I*51);
    Puff(<cos(A)*0.30, sin(A)*0.30, 0.15>, 0.19, OakGreen)
  #end
  #local Heads = array[6] {
    <-0.12, -0.10, 0.50>, <0.20, -0.26, 0.38>, <-0.30, 0.20, 0.36>, <0.12, 0.06, 0.40>, <0.34, -0.02, 0.24>,
        <-0.02, 0.34, 0.23>
  };
  #local Size = array[6] { 0.27, 0.23, 0.22, 0.24, 0.18, 0.18 };
  #for (I, 0, 5)
    Puff(Heads[I], Size[I], Sunny)
    #for (K, 0, 2)
      #local A = radians(Roll(-20, 110)); #local T = radians(Roll(15, 80));
      sphere {
        Heads[I] + <cos(A)*cos(T), sin(A)*cos(T), sin(T)*0.86>*Size[I]*1.04, 0.021 Plain(<1.0, 0.92, 0.74>)
      }
    #end
  #end
}
