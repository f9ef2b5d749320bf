// make: size=320x320
#include "kit.inc"
#include "orcs.inc"
MapFrame(2.2)
union {
  Patch(2.2, Earth)
  // a palisade, open towards the viewer
  #for (I, 0, 47)
    #local A = 82 + I*6;
    object { Stake(Roll(0.95, 1.15), 0.11, 6) rotate z*-90 translate x*1.88 rotate z*A translate z*0.03 }
  #end
  // the lookout
  union {
  #for (I, 0, 3) Beam(vrotate(<0.42, 0, 0.03>, z*(I*90 + 45)), vrotate(<0.34, 0, 2.0>, z*(I*90 + 45)), 0.09, 0.09) #end
  union {
    #for (I, 0, 5) Bar(<-0.45 + I*0.18, -0.5, 2.02>, <-0.45 + I*0.18, 0.5, 2.02>, 0.17, 0.06, Planks) #end
    #for (I, 0, 6)
      Bar(<-0.45 + I*0.15, 0.48, 2.02>, <-0.45 + I*0.15, 0.48, 2.32>, 0.12, 0.05, Planks)
      Bar(<0.48, -0.45 + I*0.15, 2.02>, <0.48, -0.45 + I*0.15, 2.32>, 0.12, 0.05, Planks)
    #end
    Beam(<-0.45, -0.45, 2.0>, <-0.45, -0.45, 2.9>, 0.07, 0.07) Beam(<0.45, -0.45, 2.0>, <0.45, -0.45, 2.9>, 0.07, 0.07)
    Beam(<-0.45, 0.45, 2.0>, <-0.45, 0.45, 2.9>, 0.07, 0.07) Beam(<0.45, 0.45, 2.0>, <0.45, 0.45, 2.9>, 0.07, 0.07) }
  Cover(ClayTile, TileFamily(<0.66, 0.50, 0.28>, 1.6), 0.2, 0.17)
  HipRoof(<-0.68, -0.68, 0>, <0.68, 0.68, 0>, 2.82, 0.75, 0.68, 0)
  object { Goblin(1) scale 0.55 rotate z*40 translate <0.18, 0.18, 2.05> }
  object { Skull(0.36) rotate z*45 translate <0.0, 0.0, 3.5> }
    translate <-0.65, -0.65, 0> }
  object { HideTent(0.80, 1.45, <0.70, 0.52, 0.34>) rotate z*-40 translate <0.95, -0.85, 0.04> }
  object { HideTent(0.62, 1.1, <0.56, 0.34, 0.25>) rotate z*10 translate <-1.0, 0.75, 0.04> }
  object { Hearth(0.3) translate <0.45, 0.55, 0.04> }
  object { Goblin(0) scale 0.72 rotate z*20 translate <1.15, 0.45, 0.04> }
  object { Goblin(2) scale 0.72 rotate z*60 translate <0.1, 1.25, 0.04> }
  object { Goblin(1) scale 0.72 rotate z*40 translate <1.35, 1.12, 0.04> }
  object { Barrel(0.36) translate <-0.25, 0.35, 0.04> } object { Crate(0.34) translate <0.25, -0.1, 0.04> }
}
