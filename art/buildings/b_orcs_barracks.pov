// make: size=512x416
// A long house of red hides over the ribs of a beast; before it stands what warriors need.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
union {
  Camp(1.38, Trodden)
  #declare Last = 7; #declare Front = array[Last + 1][3]; #declare Back = array[Last + 1][3];
  #declare P = Seen(0.70, 0.255, -0.62); #declare Crest = 1.08;
  #for (I, 0, Last)
    #local X = -1.22 + 2.18*I/Last; #local Q = Crest*(0.86 + 0.14*sin(pi*I/Last));
    #local Front[I][0] = <X, 0.06, 0.02>; #local Front[I][1] = <X, -0.06, Q*1.02>; #local Front[I][2] = <X, -0.62, Q>;
    #local Back[I][0] = <X, -1.28, 0.02>; #local Back[I][1] = <X, -1.18, Q*1.02>; #local Back[I][2] = <X, -0.62, Q>;
    #for (S, -1, 1, 2)
      Tusk(<X, -0.62 + S*0.74, -0.02>, <X, -0.62 + S*0.66, Q*1.22>, <X + 0.05*S, -0.62 - S*0.18, Q + Roll(0.22,
          0.34)>, 0.058)
    #end
  #end
  Sewn(Front, 9, 3, <-0.1, -0.62, 0.2>, 0.05, RedHides) Sewn(Back, 7, 2, <-0.1, -0.62, 0.2>, 0.05, RedHides)
  // its mouth: a curtain under the skull of the beast
  #declare Hall = <0.92, -0.62, 0>;
  mesh {
    #for (I, 0, 7)
      #local A = pi*I/8; #local B = pi*(I + 1)/8;
      triangle {
        Hall + <-0.02, 0, 0>, Hall + <-0.02, cos(A)*0.62, pow(sin(A), 0.6)*0.96>,
        Hall + <-0.02, cos(B)*0.62, pow(sin(B), 0.6)*0.96>
      }
    #end
    texture { Pick(TanHides) }
  }
  box { Hall + <-0.02, -0.19, 0>, Hall + <0.02, 0.19, 0.56> texture { Dark } }
  object { TuskGate(0.46, 0.72, 0.055) OnRight(Hall + x*0.05) }
  object { Skull(0.40) translate Hall + <0.02, 0, 0.64> }
  #for (S, -1, 1, 2)
    Tusk(Hall + <0.10, S*0.15, 0.88>, Hall + <0.12, S*0.50, 0.82>, Hall + <0.14, S*0.46, 1.22>, 0.055)
    object { HideShield(0.13, Turquoise) OnRight(Hall + <0.03, S*0.42, 0.34>) }
  #end
  // a hood of hide lets the smoke out
  cone { <P.x, P.y, 0.95>, 0.16, P + z*0.02, 0.09 texture { Leather } }
  torus { 0.095, 0.028 rotate x*90 translate P + z*0.01 texture { Rope } }
  // the yard
  object { WarDrum(0.62, WarRed) translate <-0.98, 0.48, 0.03> }
  object { WarDrum(0.42, Turquoise) translate <-0.58, 0.66, 0.03> }
  #for (I, 0, 2) object { Dummy(0.56) rotate z*Roll(-20, 20) translate <-0.30 + I*0.42, 1.02 - I*0.05, 0.03> } #end
  object { Bonfire(0.22) translate <0.42, 0.42, 0.03> }
  union {
    Beam(<-0.36, 0, 0>, <-0.36, 0, 0.46>, 0.06, 0.06) Beam(<0.36, 0, 0>, <0.36, 0, 0.46>, 0.06, 0.06)
    Beam(<-0.42, 0, 0.42>, <0.42, 0, 0.42>, 0.06, 0.06)
    #for (I, 0, 2) object { Axe(0.74) scale <0.85, 1.8, 1> rotate x*12 translate <-0.26 + I*0.26, 0.14, 0> } #end
    rotate z*-62 translate <1.08, 0.62, 0.03>
  }
  object { WarBanner(1.25, WarRed) translate <-1.2, 0.95, 0.03> }
  object { Totem(TopHeight(-1.22, 0.32), 50) translate <-1.22, 0.32, 0> }
}
