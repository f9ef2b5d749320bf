// make: size=512x396
// The elders sit round a fire; what they know is painted on hides behind them.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Greys = PaverFamily(<0.64, 0.60, 0.56>, 1.2)
// A high-backed seat of stone with a pelt on it, facing -x
#macro Seat(S, C)
  union {
    object { Block(<-0.20, -0.22, 0>, <0.20, 0.22, 0.30>, 0.05, 0.03) texture { Pick(Greys) } }
    object { Block(<0.06, -0.24, 0>, <0.22, 0.24, Roll(0.78, 0.98)>, 0.06, 0.04) texture { Pick(Greys) } }
    sphere { 0, 1 scale <0.17, 0.21, 0.05> translate <-0.08, 0, 0.31> Cloth(C) }
    object { Block(<-0.235, -0.16, 0.10>, <-0.19, 0.16, 0.32>, 0.02, 0.01) Cloth(C) }
    scale S
  }
#end
// A large hide with a drawing, stretched between two trunks, facing +y
#macro Story(Wide, High, C)
  union {
    #for (S, -1, 1, 2)
      cone { <S*Wide*0.56, 0, 0>, 0.055, <S*Wide*0.50, 0, High*Roll(1.10, 1.26)>, 0.032 texture { Bark } }
    #end
    cylinder { <-Wide*0.64, 0.02, High*1.0>, <Wide*0.62, 0.02, High*1.03>, 0.032 texture { Pick(Timbers) } }
    object { Block(<-Wide*0.44, -0.01, High*0.22>, <Wide*0.44, 0.02, High*0.95>, 0.01, 0.03) texture { TanHides[1] } }
    #for (S, -1, 1, 2)
      #for (I, 0, 3)
        cylinder {
          <S*Wide*0.43, 0.02, High*(0.28 + I*0.2)>, <S*Wide*0.53, 0.02, High*(0.30 + I*0.2)>, 0.012 texture { Thong }
        }
      #end
    #end
    translate y*0 }
#end
union {
  Camp(1.38, Trodden)
  Puddle(<0.10, 0.10, 0>, 1.0, 1.0, Cloudy(<0.70, 0.60, 0.48>, 0.2))
  object { Bonfire(0.40) translate <0.14, 0.14, 0.03> }
  #declare Colours = array[4] { WarRed, Purple, Turquoise, Ochre };
  #for (I, 0, 8)
    #local A = 45 + 40*(I + 0.5) + 0; #local Q = <0.12, 0.12, 0.03> + vrotate(x*0.95, z*A);
    object { Seat((cos(radians(A - 45)) > 0.3 ? 0.52 : 0.78), Colours[mod(I, 4)]) rotate z*A translate Q }
  #end
  // the chief's seat between tusks
  #for (S, -1, 1, 2)
    union {
      Tusk(<0, 0, 0>, <-0.05, S*0.52, 0.72>, <0.12, S*0.10, 1.36>, 0.085) rotate z*45
      translate <-0.82, -0.82, 0> + vrotate(<0, S*0.34, 0>, z*45)
    }
  #end
  object {
    Block(<-0.26, -0.12, 0>, <0.26, 0.10, 1.10>, 0.06, 0.04) texture { Greys[1] } rotate z*-45
    translate <-0.88, -0.88, 0>
  }
  object { HideShield(0.20, WarRed) rotate z*-45 translate <-0.80, -0.80, 0.84> }
  // what they know
  union {
    Story(0.80, 0.92, 0) #for (I, 0, 2) object { OrcSign(0.085, WarRed) translate <-0.22 + I*0.22, 0.04, 0.68> } #end
    #for (I, 0, 4)
      cylinder { <-0.26 + I*0.12, 0.03, 0.34>, <-0.22 + I*0.12, 0.03, 0.50>, 0.018 Plain(Turquoise*0.8) }
      sphere { <-0.21 + I*0.12, 0.03, 0.55>, 0.032 Plain(Turquoise*0.8) }
    #end
    rotate z*-6 translate <0.22, -1.16, 0>
  }
  union {
    Story(0.80, 0.88, 0) object { OrcSign(0.17, Purple) translate <0, 0.04, 0.54> }
    #for (I, 0, 7) sphere { vrotate(<0.27, 0.04, 0>, y*I*45) + z*0.54, 0.026 Plain(WarRed) } #end
    rotate z*-84 translate <-1.16, 0.22, 0>
  }
  object { OrcMage() scale 0.36 rotate z*-60 translate <-0.36, 0.50, 0.03> }
  object { OrcMage() scale 0.34 rotate z*140 translate <0.56, -0.30, 0.03> }
  object { Totem(TopHeight(1.12, -0.92), 50) translate <1.12, -0.92, 0> }
  object { WarDrum(0.32, WarRed) translate <1.10, 0.86, 0.03> }
  object { WarBanner(0.9, Purple) translate <-1.15, 1.12, 0.03> }
}
