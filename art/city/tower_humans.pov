// make: size=200x360
#include "kit.inc"
TowerFrame()
#declare Tip = RowHeight(0, 0, 20/H);
union {
  StoneBox(<-0.455, -0.455, 0>, <0.455, 0.455, 0.22>) StoneBox(<-0.41, -0.41, 0.22>, <0.41, 0.41, 1.24>)
  #for (I, 0, 3)
    #local P = -0.36 + I*0.24; Stone(<0.1, 0.14, 0.16>, <P, 0.42, 1.19>, 0) Stone(<0.14, 0.1, 0.16>, <0.42, P, 1.19>, 0)
  #end
  object { Block(<-0.46, -0.46, 1.25>, <0.46, 0.46, 1.35>, 0.02, 0) texture { Stones[1] } }
  union { Battlement(0.92, 0.1, 0.17, 3) translate <-0.46, 0.40, 1.34> }
  union { Battlement(0.92, 0.1, 0.17, 3) rotate z*-90 translate <0.40, 0.46, 1.34> }
  union { Battlement(0.92, 0.1, 0.17, 3) translate <-0.46, -0.40, 1.34> }
  union { Battlement(0.92, 0.1, 0.17, 3) rotate z*-90 translate <-0.40, 0.46, 1.34> }
  box { <-0.3, -0.3, 1.3>, <0.3, 0.3, 1.53> texture { Plaster } }
  Cover(SlateTile, BlueTiles, 0.13, 0.115) HipRoof(<-0.40, -0.40, 0>, <0.40, 0.40, 0>, 1.49, Tip - 1.53, 0.40, 0)
  cone { z*(Tip - 0.12), 0.045, z*Tip, 0.02 texture { Gold } }
  object { ArchWindow(0.055, 0.17) OnLeft(<0, 0.41, 0.76>) } object { ArchWindow(0.055, 0.17) OnRight(<0.41, 0, 0.76>) }
}
