// make: size=1024x1024
// The mountain was here first. Its face is that of the first king, who asked it for permission.
#declare Race = "dwarves";
#include "kit.inc"
#include "walls.inc"
#include "_dwarves.inc"
TownHallFrame()

#macro Vault(L, R, High)
  union {
    intersection { cylinder { x*-L/2, x*L/2, R } plane { -z, 0 } scale <1, 1, 0.8> texture { Patina } }
    #for (I, -1, 1)
      intersection {
        cylinder { x*(I*(L/2 - 0.03) - 0.035), x*(I*(L/2 - 0.03) + 0.035), R*1.06 } plane { -z, 0 } scale <1, 1, 0.8>
        texture { BronzePlate }
      }
    #end
    translate z*High
  }
#end
// A dwelling inside the wall, R half its width
#macro Dwelling(P, R, High)
  union {
    Keep(<-R, -R, 0>, <R, R, High>, 0) object { Vault(R*1.9, R*0.86, High + 0.08) }
    object { Light(0.15, 0.24) translate <0, R, High*0.42> } object { Light(0.15, 0.24) OnRight(<R, 0, High*0.42>) }
    translate P
  }
#end

#local E = 2.54; #local Side = E - 0.185; #local Low = <1, 1, 0.50>;
#local RaceStones = Stones;
union {
  box { <-E + 0.1, -E + 0.1, -0.01>, <E - 0.1, E - 0.1, 0.02> texture { Slabs } }
  Flags(<-2.1, 1.45, 0.0>, <2.2, 2.2, 0.0>, 0.21) Flags(<1.45, -2.1, 0.0>, <2.2, 1.45, 0.0>, 0.21)
  // the ring wall, open where the gate stands
  object { RaceWall(10, -1) scale Low translate <-E + 2.02, Side, 0> }
  object { RaceWall(10, 1) rotate z*-90 scale Low translate <Side, -E + 2.02, 0> }
  object { RaceWall(12, -1) scale Low*<1.05, 1, 1> translate <0, -Side, 0> }
  object { RaceWall(12, 1) rotate z*-90 scale Low*<1, 1.05, 1> translate <-Side, 0, 0> }
  #declare PillarWide = 0.13;
  #for (I, 0, 1)
    #local C = (I ? <E - 0.33, -E + 0.33, 0> : <-E + 0.33, E - 0.33, 0>);
    object { Keep(C - <0.27, 0.27, 0>, C + <0.27, 0.27, 1.12>, 0.12) }
    object { HammerSign scale 0.30 translate C + <0, 0.28, 0.60> texture { BronzePlate } }
    object { HammerSign scale 0.30 rotate z*-90 translate C + <0.28, 0, 0.60> texture { BronzePlate } }
  #end
  // the gate in the front corner, straight towards the viewer
  union {
    #for (S, -1, 1, 2)
      object { Keep(<-0.25, -0.25, 0>, <0.25, 0.25, 1.16>, 0.12) rotate z*45 translate <S*0.54, 0, 0> }
    #end
    box { <-0.36, -0.3, 0>, <0.36, 0.02, 0.86> texture { Slabs } } object { Tunnel(0.42, 0.52) translate <0, 0.03, 0> }
    Hewn(<-0.42, -0.34, 0.80>, <0.42, 0.14, 0.92>) rotate z*-45 translate <1.93, 1.93, 0>
  }
  #for (I, 0, 9)
    #for (J, 0, 9)
      #local P = <1.45 + I*0.12, 1.45 + J*0.12, 0>;
      #if (P.x + P.y > 3.9 & abs(P.x - P.y) < 0.92) Paver(<0.11, 0.11, 0.06>, P, 0) #end
    #end
  #end
  prism {
    linear_spline -0.03, 0.015, 4, <E, 1.62>, <E, E>, <1.62, E>, <E, 1.62> matrix <1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0>
    texture { Pavers[6] }
  }

  // the mountain in its steps
  #declare Rear = 2.08; #declare PillarWide = 0.26;
  Cliffs(1.10, 1.10, 0.34, -3.0, 0, 1.18, 0.15)
  Cliffs(0.92, 0.92, -0.50, -3.0, 1.18, 2.38, 0.15)
  Cliffs(0.24, 0.24, -1.10, -3.0, 2.38, 3.36, 0.15)
  #local Top = RowHeight(-1.05, -1.05, 0.055) - 0.30;
  #declare Rear = 1.60; Cliffs(-0.40, -0.40, -1.50, -2.7, 3.36, Top, 0.18)
  object { Visage(1.62) OnFront(-0.50, 0, 1.24) }
  object { Portal(0.62, 0.74) OnFront(0.34, 0, 0.0) }
  #for (S, -1, 1, 2)
    #for (I, 0, 1) object { Light(0.17, 0.34) OnFront(0.34, S*(0.80 + I*0.32), 0.42) } #end
    object { ClanCloth(0.40, 0.86, RaceColour) OnFront(-0.50, S*1.02, 2.16) }
    object { ClanCloth(0.34, 0.62, RaceColour) OnFront(-1.10, S*0.86, 3.24) }
    object { Light(0.13, 0.26) OnFront(-1.50, S*0.30, Top - 0.48) }
  #end
  // furnaces on both shoulders
  #for (I, 0, 1)
    #local P = (I ? <0.60, -1.66, 2.38> : <-1.66, 0.60, 2.38>); Stack(P, 3.46, 0.46)
    object { Conifer(0.8, PineGreen) translate (I ? <0.05, -1.05, 2.40> : <-1.05, 0.05, 2.40>) }
  #end
  Dwelling(<-1.45, 1.66, 0>, 0.32, 0.50) Dwelling(<-0.45, 1.66, 0>, 0.30, 0.44) Dwelling(<1.66, -1.45, 0>, 0.32, 0.50)
  Dwelling(<1.66, -0.45, 0>, 0.30, 0.44)
  object { Conifer(0.9, PineGreen) translate <0.30, 1.72, 0> }
  object { Conifer(0.8, PineGreen) translate <1.78, 0.30, 0> }
  object { Anvil(0.42) rotate z*-45 translate <1.28, 1.28, 0.02> }
}
