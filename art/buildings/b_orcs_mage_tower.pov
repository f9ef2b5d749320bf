// make: size=512x640
// Faces of spirits, cut from trunks and set one upon the other; shamans live at its foot.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Spirit = texture { pigment { srgb <0.45, 1.0, 0.40> } finish { emission 0.75 diffuse 0.3 } }
// A face that looks along +x, 2 R wide and High high
#macro Mask(R, High, C, Trim, Mood)
  union {
    cylinder { 0, z*High, R*0.94 Cloudy(C, 0.2) }
    #for (I, 0, 1) cylinder { z*(High - 0.07)*I, z*((High - 0.07)*I + 0.07), R*1.05 Plain(Trim) } #end
    #for (S, -1, 1, 2)
      sphere {
        0, R*0.24 scale <0.5, 1, 0.8> rotate z*S*32 translate vrotate(<R*0.95, 0, High*0.62>, z*S*32) Plain(BonePaint)
      }
      sphere { vrotate(<R*1.04, 0, High*0.62>, z*S*31), R*0.12 texture { Spirit } }
      object {
        Block(<-0.04, -R*0.30, -0.03>, <0.06, R*0.30, 0.05>, 0.02, 0) rotate x*S*-Mood rotate z*S*32
        translate vrotate(<R*0.96, 0, High*0.80>, z*S*32) Plain(Trim)
      }
      // ears like wings
      object {
        Block(<-0.035, 0, -High*0.20>, <0.035, R*0.85, High*0.16>, 0.02, 0.01) rotate x*24 scale <1, S, 1> Plain(Trim)
        translate <0, S*R*0.85, High*0.52>
      }
      cone {
        vrotate(<R*0.98, 0, High*0.14>, z*S*30), R*0.08, vrotate(<R*1.12, 0, High*0.44>, z*S*34),
        0.004 texture { Ivory }
      }
    #end
    object { Block(<0, -R*0.14, 0>, <R*0.34, R*0.14, High*0.30>, 0.03, 0) translate <R*0.82, 0, High*0.36> Plain(Trim) }
    object {
      Block(<0, -R*0.52, 0>, <R*0.14, R*0.52, High*0.17>, 0.02, 0) texture { Dark } translate <R*0.82, 0, High*0.13>
    }
    #for (I, -2, 2)
      box { <R*0.9, I*R*0.2 - R*0.07, High*0.20>, <R*0.99, I*R*0.2 + R*0.07, High*0.30> Plain(BonePaint) }
    #end
  }
#end
#declare Q = <-0.10, -0.10, 0>; #declare High = TopHeight(Q.x, Q.y) - 0.02;
union {
  Camp(1.38, Trodden)
  object { Yurt(0.92, 0.34, 0.86, 45, PurpleHides, Turquoise) translate Q + z*0.02 }
  #declare Paints = array[5] {
    <0.20, 0.56, 0.56>, <0.74, 0.20, 0.14>, <0.86, 0.60, 0.24>, <0.48, 0.26, 0.52>, <0.20, 0.56, 0.56>
  };
  #declare Trims = array[5] { WarRed, Ochre, Turquoise, BonePaint, WarRed };
  #declare Foot = 0.80; #declare Each = (High - 0.62 - Foot)/4;
  #for (I, 0, 3)
    object {
      Mask(0.36 - I*0.03, Each, Paints[I], Trims[I], 18 - I*12) rotate z*(45 + Roll(-9, 9))
      translate Q + z*(Foot + I*Each)
    }
  #end
  union {
    #for (S, -1, 1, 2)
      Tusk(<0, S*0.10, 0>, <0, S*0.66, 0.02>, <0, S*0.52, 0.50>, 0.075)
      Tusk(<0, S*0.38, 0.12>, <0, S*0.42, 0.3>, <0, S*0.24, 0.42>, 0.04)
    #end
    cone { 0, 0.16, z*0.30, 0.10 texture { Leather } } sphere { z*0.34, 0.14 texture { Spirit } }
    cone { z*0.36, 0.125, z*0.615, 0.012 texture { Spirit } }
    rotate z*45 translate Q + z*(High - 0.60)
  }
  #for (I, 0, 3) Garland(Q + z*(High - 0.75), vrotate(<1.24, 0, 0.05>, z*(I*90)), 0.30) #end
  // stones that glow where spirits were called
  #for (I, 0, 4)
    #local P = array[5] { <0.98, 0.72, 0>, <0.60, 1.08, 0>, <1.12, 0.20, 0>, <0.10, 1.16, 0>, <-0.95, 1.05, 0> };
    object { Boulders[mod(I, 5)] scale <0.13, 0.13, 0.30> translate P[I] + z*0.12 texture { Pick(Pavers) } }
    object { OrcSign(0.075, <0.45, 1.0, 0.40>) rotate z*-45 translate P[I] + <0.09, 0.09, 0.22> }
  #end
  object { OrcMage() scale 0.36 rotate z*-130 translate <1.02, -0.55, 0.03> }
  object { Bonfire(0.16) translate <0.86, 0.98, 0.03> }
  object { Kettle(0.55, <0.45, 1.0, 0.40>) translate <-1.02, 0.62, 0.03> }
}
