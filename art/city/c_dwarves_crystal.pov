// make: size=200x220 cut=stand
#declare Race = "dwarves";
#include "kit.inc"
StandingFrame(1.6, 0.36) Daylight(true)
union {
  #local C = array[7] {
    <0, 0, 1.15>, <0.26, -0.16, 0.80>, <-0.28, 0.05, 0.75>, <0.08, 0.28, 0.52>, <-0.14, -0.30, 0.85>,
        <0.36, 0.14, 0.42>, <-0.26, 0.32, 0.38>
  };
  #for (I, 0, 6)
    object {
      Crystal(C[I].z, (mod(I, 3) = 1 ? <0.98, 0.66, 0.28> : <0.95, 0.56, 0.18>)) rotate <-C[I].y*38, C[I].x*38, I*25>
      translate <C[I].x, C[I].y, -0.03>
    }
  #end
  #for (I, 0, 7) Boulder(<0.3, 0.28, 0.22>*Roll(0.7, 1.1), vrotate(<0.40, 0, 0.05>, z*I*45), Rocks) #end
}
