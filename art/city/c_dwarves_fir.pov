// make: size=220x330 cut=stand
#declare Race = "dwarves";
#include "kit.inc"
// Snow lies on the boughs.
#declare Snowy = array[4];
#for (I, 0, 3) #declare Snowy[I] = texture { slope { z } texture_map { [0.70 PineGreen[I]] [0.78 SnowCover] } } #end
TreeFrame()
object { Conifer(2.05, Snowy) rotate z*70 }
