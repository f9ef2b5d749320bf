// make: size=512x432
// A hammer as heavy as a house falls on boulders.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Greys = PaverFamily(<0.62, 0.60, 0.58>, 1.2)
#declare Ochres = PaverFamily(<0.78, 0.60, 0.42>, 1.2)
#declare Way = <0.7071, -0.7071, 0>; #declare Side = <0.7071, 0.7071, 0>;
union {
  Camp(1.38, Trodden)
  // two crossed pairs of trunks carry the beam
  #declare Hinge = <-0.10, 0.10, 1.02>;
  #for (S, -1, 1, 2)
    #for (K, -1, 1, 2)
      #local Foot = Hinge*<1, 1, 0> + Way*K*0.42 + Side*S*0.34; #local Over = Hinge + Side*S*0.22 - Foot;
      cone { Foot, 0.085, Foot + Over*1.32, 0.055 texture { Bark } }
    #end
    torus { 0.11, 0.04 rotate x*90 translate Hinge + Side*S*0.22 texture { Rope } }
  #end
  cylinder { Hinge - Side*0.42 + z*0.06, Hinge + Side*0.42 + z*0.06, 0.06 texture { Iron } }
  #declare Tail = Hinge - Way*1.02 - z*0.40; #declare Neck = Hinge + Way*0.98;
  #declare Neck = <Neck.x, Neck.y, TopHeight(Neck.x - 0.33, Neck.y - 0.33) - 0.385>;
  cone { Tail, 0.075, Neck + (Neck - Hinge)*0.2, 0.12 texture { Bark } }
  #for (I, 1, 4) #local Q = Tail + (Neck - Tail)*I/4.6; sphere { Q, 0.125 scale 1 texture { Rope } } #end
  // the head of the hammer: a hewn rock in iron, with the sign on it
  union {
    object { Block(<-0.33, -0.33, -0.46>, <0.33, 0.33, 0.42>, 0.07, 0.03) texture { Greys[3] } }
    #for (I, 0, 1)
      object { Block(<-0.36, -0.36, I*0.64 - 0.42>, <0.36, 0.36, I*0.64 - 0.30>, 0.03, 0.01) texture { Iron } }
    #end
    #for (I, -1, 1)
      #for (J, -1, 1) cone { <I*0.21, J*0.21, -0.44>, 0.10, <I*0.21, J*0.21, -0.66>, 0.005 texture { Iron } } #end
    #end
    object { OrcSign(0.20, WarRed) OnLeft(<0, 0.335, -0.02>) }
    object { OrcSign(0.20, WarRed) OnRight(<0.335, 0, -0.02>) }
    translate Neck + Way*0.05
  }
  // under it an anvil of rock and what is left of the last boulder
  #declare Under = Neck*<1, 1, 0>;
  object { Block(<-0.42, -0.42, 0>, <0.42, 0.42, 0.24>, 0.05, 0.03) texture { Greys[0] } translate Under }
  Boulder(<0.52, 0.48, 0.50>, Under + <-0.14, 0.12, 0.40>, Ochres)
  Boulder(<0.44, 0.44, 0.42>, Under + <0.19, -0.10, 0.36>, Ochres)
  #for (I, 0, 60)
    #local Q = vrotate(x*Roll(0.35, 0.85), z*Roll(0, 360)); Boulder(Roll(0.05, 0.16), Under*0.82 + Q + z*0.05, Ochres)
  #end
  // the rope that draws the tail down, and its winch
  #declare Winch = Tail*<1, 1, 0> + Side*0.02;
  cylinder { Tail, Winch + z*0.2, 0.022 texture { Rope } }
  #for (S, -1, 1, 2) Beam(Winch + Side*S*0.26, Winch + Side*S*0.26 + z*0.36, 0.10, 0.10) #end
  cylinder { Winch - Side*0.34 + z*0.24, Winch + Side*0.34 + z*0.24, 0.085 texture { Rope } }
  #for (I, 0, 3)
    cylinder {
      0, x*0.24, 0.02 texture { Pick(Planks) } rotate y*(I*90 + 30) rotate z*-45 translate Winch + Side*0.38 + z*0.24
    }
  #end
  // rock that waits, rubble that is done
  #for (I, 0, 5) Boulder(Roll(0.46, 0.62), <-1.02 + mod(I, 3)*0.36, -1.0 + floor(I/3)*0.34, 0.20>, Ochres) #end
  #for (I, 0, 130)
    #local A = Roll(0, 360); #local Q = pow(rand(Dice), 0.6);
    Boulder(Roll(0.08, 0.13), <0.35, 0.88, 0.03> + vrotate(x*Q*0.42, z*A) + z*(1 - Q)*0.36, Ochres)
  #end
  object { Cart(0.5) rotate z*-160 translate <0.98, 0.40, 0.03> }
  object { WarBanner(1.05, WarRed) translate <-1.05, 0.05, 0.03> }
  object { WarDrum(0.3, Turquoise) translate <-0.42, 1.1, 0.03> }
}
