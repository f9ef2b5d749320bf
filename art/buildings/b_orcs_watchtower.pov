// make: size=512x576
// On four crooked legs a giant's horn: who blows it wakes the whole land.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Q = <-0.16, -0.16, 0>; #declare Deck = 1.55;
union {
  Camp(1.38, Trodden)
  #for (I, 0, 3)
    #local A = I*90; #local D = vrotate(<0.52, 0.52, 0>, z*A); #local E = vrotate(<0.52, 0.52, 0>, z*(A + 90));
    cone { Q + D*1.28, 0.082, Q + D*0.62 + z*(Deck + 0.62 + Roll(-0.1, 0.2)), 0.05 texture { Bark } }
    cone { Q + D*1.16 + z*0.18, 0.045, Q + E*0.86 + z*(Deck - 0.12), 0.036 texture { Bark } }
    #if (I < 1 | I > 2) cone { Q + E*1.16 + z*0.18, 0.045, Q + D*0.86 + z*(Deck - 0.12), 0.036 texture { Bark } } #end
    torus { 0.085, 0.032 rotate x*90 translate Q + D*0.84 + z*(Deck - 0.08) texture { Rope } }
  #end
  #for (I, 0, 8)
    Bar(Q + <-0.66 + Roll(-0.05, 0.03), -0.60 + I*0.15, Deck>, Q + <0.66 + Roll(-0.03, 0.06), -0.60 + I*0.15, Deck>,
        0.14, 0.06, Planks)
  #end
  #for (K, 0, 1)
    union {
      cylinder { <-0.6, 0.60, 0.30>, <0.6, 0.60, 0.26>, 0.03 texture { Pick(Timbers) } }
      object { HideShield(0.18, (K ? WarRed : Turquoise)) translate <-0.28, 0.64, 0.14> }
      object { HideShield(0.18, (K ? Turquoise : WarRed)) translate <0.26, 0.64, 0.12> } rotate z*-90*K
      translate Q + z*Deck
    }
  #end
  // the horn: it rests on a fork and opens to the left
  #declare N = 16; #declare Way = <-0.7071, 0.7071, 0>; #declare P = Q - Way*0.62 + z*(Deck + 0.34); #declare RP = 0.05;
  union {
    #for (I, 1, N)
      #local T = I/N; #local X = Q + Way*(-0.62 + T*1.62) + z*(Deck + 0.34 + 0.18*T + 0.52*T*T);
      #local RX = 0.05 + 0.20*pow(T, 1.3) + 0.17*pow(T, 9);
      cone { P, RP, X, RX open }
      #if (mod(I, 4) = 0 & I < N) sphere { X, RX*1.08 Plain((mod(I, 8) ? WarRed : Turquoise)) } #end #declare P = X;
      #declare RP = RX;
    #end
    texture { Ivory }
  }
  #declare Mouth = vnormalize(Way*1.62/N + z*(0.18/N + 0.52*(1 - pow(1 - 1/N, 2))));
  cylinder { P - Mouth*0.10, P - Mouth*0.06, RP*0.86 texture { Dark } }
  torus {
    RP,
    0.045 Plain(WarRed) matrix <0.7071, 0.7071, 0, Mouth.x, Mouth.y, Mouth.z, vcross(<0.7071, 0.7071, 0>, Mouth).x,
        vcross(<0.7071, 0.7071, 0>, Mouth).y, vcross(<0.7071, 0.7071, 0>, Mouth).z, P.x, P.y, P.z>
  }
  #for (S, -1, 1, 2)
    cone {
      Q + Way*0.36 + <S*0.2, S*0.2, Deck>, 0.045, Q + Way*0.36 - <S*0.05, S*0.05, 0> + z*(Deck + 0.52),
      0.034 texture { Pick(Timbers) }
    }
  #end
  object { OrcInfantry() scale 0.34 rotate z*120 translate Q - Way*0.50 + <0.16, 0.16, Deck + 0.03> }
  // a pole with the people's cloth over all
  #declare F = Q + <0.42, -0.42, 0>; #declare High = TopHeight(F.x, F.y);
  cone { F + z*Deck, 0.04, F + z*(High - 0.02), 0.018 texture { Pick(Timbers) } }
  object { WarCloth(0.46, 0.62, WarRed) rotate z*-45 translate F + z*(High - 0.14) }
  object { Ladder(Q + <0.95, 0.28, 0.03>, Q + <0.56, 0.22, Deck + 0.1>, 0.22) }
  // at its foot
  object { Tent(0.44, 0.62, 45, OchreHides) translate <-0.85, 0.85, 0.03> }
  object { Bonfire(0.2) translate <0.45, 1.02, 0.03> }
  Palisade(<-1.26, -1.2, 0.03>, <-1.26, 0.25, 0.03>, 0.42, 0.055)
  Palisade(<-1.1, -1.26, 0.03>, <0.85, -1.26, 0.03>, 0.42, 0.055)
  object { WarDrum(0.34, Turquoise) translate <1.08, 0.72, 0.03> } union { Bones(0.2, 8) translate <1.0, 1.05, 0.03> }
}
