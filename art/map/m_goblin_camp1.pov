// make: size=320x320
#include "kit.inc"
#include "orcs.inc"
MapFrame(1.6)
union {
  Patch(1.6, Earth)
  object { HideTent(0.62, 1.15, <0.70, 0.52, 0.34>) rotate z*-20 translate <-0.62, -0.42, 0.04> }
  object { HideTent(0.48, 0.9, <0.58, 0.36, 0.26>) rotate z*-60 translate <0.55, -0.72, 0.04> }
  #for (I, 0, 15)
    #local A = 150 + I*13;
    object { Stake(Roll(0.6, 0.78), 0.06, 10) rotate z*-90 translate x*1.36 rotate z*A translate z*0.03 }
  #end
  object { Hearth(0.22) translate <0.10, 0.48, 0.04> }
  object { Goblin(0) scale 0.62 rotate z*20 translate <0.86, 0.22, 0.04> }
  object { Goblin(1) scale 0.62 rotate z*70 translate <-0.42, 0.75, 0.04> }
  union {
    cylinder { 0, z*1.5, 0.035 texture { Pick(Timbers) } } object { Skull(0.3) rotate z*45 translate z*1.42 }
    object { Pennant(0.34, 0.6, <0.70, 0.18, 0.14>) rotate z*-45 translate z*1.28 } translate <0.0, -0.95, 0.04>
  }
  object { Crate(0.3) translate <1.15, -0.30, 0.04> } object { Sack(0.26, Linen) translate <-1.05, 0.35, 0.04> }
}
