// make: size=512x400
// Felled trunks with sharp ends, crossed over a bank of earth: nobody gets through.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
union {
  Camp(1.38, Trodden)
  // the bank, along x
  #for (I, 0, 13)
    object {
      Boulders[mod(I, 5)] scale <0.24, 0.36, 0.24> translate <-1.12 + I*0.172, -0.20 + Roll(-0.04, 0.04), 0.08>
      texture { Trodden }
    }
  #end
  // stakes that cross each other, points forwards and backwards
  #for (I, 0, 9)
    #local X = -1.14 + I*0.245;
    Spike(<X, -0.62, 0.0>, <X + Roll(-0.10, 0.10), 0.56, Roll(0.86, 1.12)>, 0.085)
    Spike(<X + 0.12, 0.26, 0.0>, <X + 0.12 + Roll(-0.12, 0.12), -0.70, Roll(0.98, 1.25)>, 0.078)
    torus { 0.10, 0.035 rotate x*90 rotate x*-30 translate <X + 0.05, -0.14, 0.46> texture { Rope } }
  #end
  Log(<-1.25, -0.16, 0.56>, <1.22, -0.16, 0.56>, 0.088)
  // felled trees, their boughs sharpened, before it
  #for (K, 0, 1)
    #local A = <-1.05 + K*1.12, 0.98 - K*0.10, 0.12>; #local B = A + <1.02, -0.16 + K*0.24, 0.04>; Log(A, B, 0.10)
    #for (I, 0, 5)
      #local Q = A + (B - A)*(0.08 + I*0.17);
      Spike(Q, Q + <Roll(-0.12, 0.12), (mod(I, 2) ? 0.20 : -0.02), Roll(0.40, 0.56)>, 0.045)
    #end
  #end
  // a look-out with a roof of hides at its end
  #declare Q = <0.92, -0.98, 0>; #declare High = TopHeight(Q.x, Q.y);
  #for (I, 0, 3)
    #local D = vrotate(<0.30, 0.30, 0>, z*I*90); cone { Q + D*1.2, 0.055, Q + D*0.8 + z*1.42, 0.042 texture { Bark } }
  #end
  #for (I, 0, 4) Bar(Q + <-0.34, -0.30 + I*0.15, 0.86>, Q + <0.34, -0.30 + I*0.15, 0.86>, 0.14, 0.05, Planks) #end
  object { Canopy(0.50, 0.40, RedHides) translate Q + z*1.40 }
  cone { Q + z*1.6, 0.03, Q + z*(High - 0.16), 0.014 texture { Pick(Timbers) } }
  object { WarCloth(0.30, 0.42, WarRed) translate Q + <0, 0.02, High - 0.16> }
  object { OrcInfantry() scale 0.30 rotate z*60 translate Q + z*0.89 }
  object { HideShield(0.17, Turquoise) OnLeft(Q + <0, 0.38, 0.80>) }
  object { HideShield(0.17, WarRed) OnRight(Q + <0.38, 0, 0.80>) }
  #for (I, 0, 1) object { Skull(0.24) rotate z*70 translate <-0.72 + I*0.98, 0.50, 0.92> } #end
  object { WarBanner(1.1, WarRed) translate <-1.20, 0.12, 0.03> }
  union { Bones(0.24, 10) translate <1.02, 0.52, 0.03> }
  object { WarDrum(0.34, Ochre) translate <-0.35, -1.05, 0.03> }
}
