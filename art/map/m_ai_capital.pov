// make: size=512x512
#declare Race = "orcs";
#include "kit.inc"
#include "orcs.inc"
MapFrame(2.5)
#declare Tusk = texture { pigment { srgb <0.92, 0.87, 0.74> } finish { diffuse 0.9 } }
#declare Red = TileFamily(<0.52, 0.17, 0.13>, 1.3);
// A tusk from A over a bend to its tip
#macro Horn(A, B, C, R) union { Limb(A, R, B, R*0.7) cone { B, R*0.7, C, R*0.05 } texture { Tusk } } #end
union {
  Patch(2.5, Earth)
  // a wall of stakes; skulls on the tallest
  #for (I, 0, 58)
    #local A = 62 + I*5.5;
    object {
      Stake(Roll(1.0, 1.25) + (mod(I, 8) = 0 ? 0.35 : 0), 0.13, 7) rotate z*-90 translate x*2.12 rotate z*A
      translate z*0.03
    }
    #if (mod(I, 8) = 0) object { Skull(0.26) rotate z*0 translate <2.28, 0, 1.38> rotate z*A } #end
  #end
  // the gate of two great tusks, towards the viewer
  #for (S, -1, 1, 2)
    object {
      Horn(<1.62 + S*0.42, 1.62 - S*0.42, 0>, <1.62 + S*0.55, 1.62 - S*0.55, 0.95>,
          <1.62 + S*0.10, 1.62 - S*0.10, 1.85>, 0.17)
    }
  #end
  // the hall of the horde: a stepped tent of hide and shingles, horns on its ridge
  StoneBox(<-1.2, -1.2, 0>, <0.75, 0.75, 0.62>)
  #for (I, 0, 6)
    Beam(<-1.15 + I*0.31, 0.78, 0>, <-1.15 + I*0.31, 0.78, 1.02>, 0.12, 0.12)
    Beam(<0.78, -1.15 + I*0.31, 0>, <0.78, -1.15 + I*0.31, 1.02>, 0.12, 0.12)
  #end
  box { <-1.15, -1.15, 0.6>, <0.72, 0.72, 1.05> texture { Pick(Timbers) } }
  Cover(SlateTile, Red, 0.24, 0.2) HipRoof(<-1.48, -1.48, 0>, <1.05, 1.05, 0>, 0.98, 0.95, 0.95, 0.02)
  object { Block(<-0.72, -0.72, 1.5>, <0.28, 0.28, 2.2>, 0.03, 0.02) texture { Pick(Planks) } }
  #for (I, 0, 3)
    Beam(<-0.72 + I*0.33, 0.30, 1.6>, <-0.72 + I*0.33, 0.30, 2.22>, 0.10, 0.08)
    Beam(<0.30, -0.72 + I*0.33, 1.6>, <0.30, -0.72 + I*0.33, 2.22>, 0.10, 0.08)
  #end
  HipRoof(<-0.95, -0.95, 0>, <0.52, 0.52, 0>, 2.14, 1.05, 0.73, 0)
  #for (S, -1, 1, 2)
    object {
      Horn(<-0.22 + S*0.12, -0.22 - S*0.12, 3.05>, <-0.22 + S*0.42, -0.22 - S*0.42, 3.25>,
          <-0.22 + S*0.50, -0.22 - S*0.50, 3.70>, 0.10)
    }
  #end
  object { Skull(0.55) rotate z*45 translate <-0.18, -0.18, 2.98> }
  #for (I, 0, 3)
    object {
      Horn(vrotate(<1.55, 0, 1.02>, z*(I*90 + 45)) + <-0.21, -0.21, 0>,
          vrotate(<1.85, 0, 1.12>, z*(I*90 + 45)) + <-0.21, -0.21, 0>,
          vrotate(<1.95, 0, 1.50>, z*(I*90 + 45)) + <-0.21, -0.21, 0>, 0.09)
    }
  #end
  union {
    box { <-0.26, 0, 0>, <0.26, 0.05, 0.72> texture { Dark } } Beam(<-0.3, 0.05, 0>, <-0.24, 0.05, 0.8>, 0.1, 0.1)
    Beam(<0.3, 0.05, 0>, <0.24, 0.05, 0.8>, 0.1, 0.1) Beam(<-0.42, 0.06, 0.80>, <0.42, 0.06, 0.80>, 0.12, 0.12)
    object { Skull(0.26) rotate z*90 translate <0, 0.10, 0.84> } OnLeft(<-0.22, 0.82, 0.02>)
  }
  object { Pennant(0.5, 0.95, RaceColour) OnLeft(<-0.22, 0.36, 2.16>) }
  object { Pennant(0.5, 0.95, RaceColour) OnRight(<0.36, -0.22, 2.16>) }
  // camp life
  object { HideTent(0.52, 1.0, <0.62, 0.40, 0.28>) rotate z*-50 translate <1.45, -0.95, 0.03> }
  object { HideTent(0.52, 1.0, <0.70, 0.50, 0.32>) rotate z*20 translate <-1.15, 1.38, 0.03> }
  object { Hearth(0.26) translate <0.72, 1.28, 0.04> }
  object { OrcInfantry() scale 0.48 rotate z*20 translate <1.38, 0.70, 0.04> }
  object { OrcInfantry() scale 0.48 rotate z*60 translate <0.30, 1.52, 0.04> }
}
