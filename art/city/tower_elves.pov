// make: size=200x360
#declare Race = "elves";
#include "kit.inc"
TowerFrame()
#declare Tip = RowHeight(0, 0, 20/H); #declare Leafy = TileFamily(<0.30, 0.52, 0.36>, 1.4);
#declare LeafTile = TileShape(1.0, 0.30);
union {
  StoneBox(<-0.455, -0.455, 0>, <0.455, 0.455, 0.20>) Drum(0.43, 0.33, 0.18, 1.14)
  cylinder { z*1.11, z*1.21, 0.43 texture { Stones[1] } }
  #for (I, 0, 9)
    union { cylinder { z*1.19, z*1.55, 0.035 } translate vrotate(<0.37, 0, 0>, z*(I*36 + 9)) texture { Stones[1] } }
  #end
  cylinder { z*1.19, z*1.55, 0.24 texture { Plaster } }
  Cover(LeafTile, Leafy, 0.15, 0.13) Spire(0.50, 1.49, Tip - 1.49)
  cone { z*(Tip - 0.14), 0.045, z*Tip, 0.02 texture { Gold } }
  #for (I, 0, 1) object { ArchWindow(0.055, 0.20) translate y*0.365 rotate z*(-78 + I*66) translate z*0.64 } #end
  object { Ivy(0.5, 0.8, 42) translate y*0.41 rotate z*-45 translate z*0.16 }
}
