// make: size=512x384
// Guests pitch their own tents round the clan's fire: blue for humans, green for elves, copper for dwarves.
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare Guests = array[3] { <0.18, 0.36, 0.76>, <0.26, 0.62, 0.34>, <0.86, 0.50, 0.18> };
// A plain flag of the guests
#macro GuestFlag(High, C)
  union {
    cylinder { 0, z*High, 0.022 texture { Pick(Timbers) } } sphere { z*High, 0.04 texture { Gold } }
    mesh { triangle { <0.02, 0, High - 0.03>, <0.02, 0, High - 0.33>, <0.46, 0.02, High - 0.16> } Cloth(C) }
  }
#end
union {
  Camp(1.38, Trodden)
  object { Tent(0.60, 0.86, 60, Hides(Guests[0])) translate <-0.68, -0.62, 0.03> }
  object { Tent(0.52, 0.76, 90, Hides(Guests[1])) translate <0.50, -0.78, 0.03> }
  object { Tent(0.50, 0.72, 0, Hides(Guests[2])) translate <-0.80, 0.55, 0.03> }
  object { GuestFlag(1.05, Guests[0]) rotate z*-45 translate <-0.10, -0.98, 0.03> }
  object { GuestFlag(1.0, Guests[1]) rotate z*-45 translate <1.10, -0.72, 0.03> }
  object { GuestFlag(0.95, Guests[2]) rotate z*-45 translate <-1.20, 1.05, 0.03> }
  object { Bonfire(0.30) translate <0.38, 0.40, 0.03> }
  #for (I, 0, 3)
    #local A = I*80 - 60;
    Log(<0.38, 0.40, 0.10> + vrotate(<0.62, -0.2, 0>, z*A), <0.38, 0.40, 0.10> + vrotate(<0.62, 0.2, 0>, z*A), 0.085)
  #end
  // the host's pole with the cloths of all
  #declare Q = <1.10, 0.02, 0>; #declare High = TopHeight(Q.x, Q.y);
  object { Totem(High, 50) translate Q }
  #declare Tips = array[3] { <-0.68, -0.62, 0.92>, <0.50, -0.78, 0.82>, <-0.80, 0.55, 0.78> };
  #for (I, 0, 2) Garland(Q + z*(High - 0.55), Tips[I], 0.16) #end
  // gifts on a sledge drawn by hand
  union {
    #for (S, -1, 1, 2) Tusk(<-0.42, S*0.20, 0.04>, <0.52, S*0.20, -0.02>, <0.62, S*0.20, 0.34>, 0.045) #end
    #for (I, 0, 4) Bar(<-0.38 + I*0.17, -0.25, 0.11>, <-0.38 + I*0.17, 0.25, 0.11>, 0.13, 0.04, Planks) #end
    object { Pot(0.28, Purple) translate <-0.22, 0, 0.13> } object { Sack(0.26, Linen) translate <0.06, 0.06, 0.13> }
    object { Crate(0.2) translate <0.27, -0.04, 0.13> }
    rotate z*-28 translate <0.68, 0.98, 0.03>
  }
  object { OrcInfantry() scale 0.34 rotate z*170 translate <1.12, 0.66, 0.03> }
  object { OrcMage() scale 0.32 rotate z*-30 translate <-0.22, 0.12, 0.03> }
  object { WarDrum(0.34, WarRed) translate <-0.25, 1.12, 0.03> }
}
