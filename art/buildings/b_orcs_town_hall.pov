// make: size=1024x1024
// The chief's den inside a ring of stakes: the skull of a beast is its door, a fire burns high above it.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
TownHallFrame()
#declare E = 2.54; #declare C = <-0.86, -0.45, 0>; #declare Peak = RowHeight(C.x, C.y, 0.055);
// Stakes along x before a bank of planks, so that nothing shines through
#macro Ring(L)
  union {
    box { <0, -0.26, 0>, <L, -0.10, 0.44> texture { Timbers[2] } }
    #for (I, 0, floor(L/0.16))
      Spike(<0.08 + I*0.16, -0.08, -0.02>, <0.08 + I*0.16 + Roll(-0.05, 0.05), -0.08 + Roll(-0.05, 0.02), Roll(0.56,
          0.78)>, 0.078*Roll(0.92,
              1.08))
    #end
    cylinder { <0.02, 0.005, 0.30>, <L, 0.005, 0.32>, 0.028 texture { Rope } }
    cylinder { <0.02, 0.005, 0.44>, <L, 0.005, 0.42>, 0.028 texture { Rope } }
  }
#end
#macro Corner()
  union {
    #for (I, 0, 5) Spike(vrotate(<0.15, 0, -0.02>, z*I*60), vrotate(<0.20, 0, Roll(0.9, 1.15)>, z*I*60), 0.105) #end
    torus { 0.25, 0.04 rotate x*90 translate z*0.5 texture { Rope } } object { WarBanner(1.75, WarRed) rotate z*-45 }
  }
#end
union {
  Camp(2.575, Trodden)
  object { Ring(4.2) translate <-E + 0.06, E - 0.02, 0> }
  object { Ring(4.2) rotate z*-90 translate <E - 0.02, 1.72, 0> }
  object { Ring(4.9) translate <-E + 0.06, -E + 0.32, 0> }
  object { Ring(4.9) rotate z*-90 translate <-E + 0.32, E - 0.06, 0> }
  object { Corner() translate <-E + 0.28, E - 0.28, 0> } object { Corner() translate <E - 0.28, -E + 0.28, 0> }
  object { Corner() translate <-E + 0.32, -E + 0.32, 0> }
  // the gate in the front corner: great tusks over a door of trunks
  union {
    #for (S, -1, 1, 2)
      #for (I, 0, 2)
        Spike(<S*(0.46 + I*0.17), -0.05 - I*0.14, -0.02>, <S*(0.48 + I*0.17), -0.05 - I*0.14, 1.12 - I*0.16>, 0.10)
      #end
      Tusk(<S*0.34, 0.14, 0>, <S*0.78, 0.20, 0.95>, <-S*0.10, 0.16, 1.42>, 0.105)
    #end
    box { <-0.42, -0.24, 0>, <0.42, -0.02, 0.80> texture { Dark } }
    #for (I, 0, 4) Bar(<-0.28 + I*0.14, 0.0, 0>, <-0.28 + I*0.14, 0.0, 0.66 + 0.05*mod(I, 2)>, 0.13, 0.06, Planks) #end
    Beam(<-0.52, 0.04, 0.80>, <0.52, 0.04, 0.80>, 0.15, 0.13)
    object { HideShield(0.19, WarRed) translate <0, 0.09, 0.42> }
    object { Skull(0.34) rotate z*90 translate <0, 0.06, 0.84> } rotate z*-45 translate <1.96, 1.96, 0>
  }
  // the den
  object { Yurt(1.30, 0.42, 1.42, 45, RedHides, Turquoise) translate C }
  object { BeastSkull(0.92) rotate z*45 translate C + <0.80, 0.80, 0> }
  object { Yurt(0.62, 0.50, 1.02, 45, OchreHides, WarRed) translate <-1.84, -1.84, 0> }
  // the pole above it with its fire basket
  cone { C + z*1.3, 0.13, C + z*(Peak - 0.62), 0.085 texture { Bark } }
  #for (I, 0, 5)
    cylinder {
      C + z*(1.75 + I*0.22), C + z*(1.86 + I*0.22), 0.135 - I*0.005 Plain((mod(I, 2) ? BonePaint : Turquoise))
    }
  #end
  union {
    cone { z*-0.64, 0.10, z*-0.36, 0.27 texture { Iron } }
    torus { 0.27, 0.04 rotate x*90 translate z*-0.36 texture { Iron } }
    sphere { 0, 0.25 scale <1, 1, 0.7> translate z*-0.36 texture { Ember } }
    #for (I, 0, 5) Log(vrotate(<0.2, 0, -0.36>, z*I*60), vrotate(<-0.08, 0, -0.10>, z*I*60), 0.045) #end
    #for (I, 0, 3)
      Tusk(vrotate(<0.14, 0, -0.66>, z*I*90), vrotate(<0.62, 0, -0.52>, z*I*90), vrotate(<0.30, 0,
          (I = 2 ? 0.0 : -0.04)>, z*I*90),
              0.065)
    #end
    cone { z*-0.3, 0.05, 0, 0.012 texture { Bark } }
    translate C + z*Peak
  }
  union {
    cone { x*-1.25, 0.05, x*1.25, 0.035 texture { Bark } } torus { 0.13, 0.045 texture { Rope } }
    #for (S, -1, 1, 2)
      object { WarCloth(0.50, 0.98, WarRed) translate <S*0.84, 0.02, -0.02> }
      sphere { x*S*1.25, 0.07 texture { Ivory } }
    #end
    rotate y*4 rotate z*-45 translate C + <0.09, 0.09, Peak - 0.98>
  }
  #for (I, 0, 2) Garland(C + z*(2.0 + 0.1*I), vrotate(<1.95, 0, 0.98>, z*(I*75 - 55)) + C*<0.5, 0.5, 0>, 0.22) #end
  // the clan's tents
  #declare Places = array[9] {
    <-1.86, 0.92, 0.48>, <-1.95, -0.2, 0.36>, <-1.15, 1.10, 0.34>, <0.10, -1.85, 0.50>, <1.05, -1.72, 0.50>,
    <1.85, -1.10, 0.46>, <1.82, -0.10, 0.44>, <-0.95, 1.74, 0.50>, <1.86, 0.74, 0.36>
  };
  #declare Colours = array[5] { PurpleHides, OchreHides, TanHides, TurquoiseHides, RedHides };
  #for (I, 0, 8)
    object {
      Tent(Places[I].z, Places[I].z*1.72, 45 + Roll(-25, 25), Colours[mod(I, 5)]) translate Places[I]*<1, 1, 0>
    }
  #end
  // the place before the den
  object { Bonfire(0.30) translate <0.92, 0.92, 0.03> }
  object { WarDrum(0.56, Turquoise) translate <-0.12, 1.12, 0.03> }
  object { WarDrum(0.38, WarRed) translate <0.18, 1.48, 0.03> }
  object { OrcInfantry() scale 0.30 rotate z*-40 translate <0.42, 1.10, 0.03> }
  object { OrcMage() scale 0.30 rotate z*150 translate <1.35, 0.52, 0.03> }
  object { OrcInfantry() scale 0.28 rotate z*60 translate <0.95, 1.62, 0.03> }
  object { Stretched(0.52, OchreHides) rotate z*-50 translate <1.05, -0.62, 0.03> } Bones(0.2, 1)
}
