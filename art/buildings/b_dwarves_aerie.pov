// make: size=512x672
// A dock in the sky. Timetables hang beside the door, and are kept.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// An airship along x, 2 long; its keel at the origin
#macro Airship()
  union {
    #for (I, 0, 11)
      #local A = I*30;
      intersection {
        sphere { 0, 1 } plane { -y, 0 } plane { y, 0 rotate x*30 } rotate x*A scale <1.06, 0.50, 0.48>
        #if (mod(I, 2)) Cloth(RaceColour) #else Cloth(<0.96, 0.90, 0.76>) #end
      }
    #end
    #for (I, -2, 2)
      #local R = sqrt(1 - I*I*0.13);
      torus { 1, 0.03 rotate z*90 scale <1, 0.505*R, 0.485*R> translate x*I*0.38 texture { BronzePlate } }
    #end
    cone { x*0.98, 0.12, x*1.14, 0.02 texture { BronzePlate } }
    #for (I, 0, 3)
      object {
        Block(<-1.18, -0.02, 0.10>, <-0.74, 0.02, 0.52>, 0.012, 0) rotate x*(I*90 + 45) Cloth(RaceColour*0.8)
      }
    #end
    object { ClanShield(0.25, <0.62, 0.20, 0.14>) translate <0.05, 0.40, -0.04> }
    // the gondola
    object { Block(<-0.46, -0.16, -0.82>, <0.46, 0.16, -0.60>, 0.04, 0) texture { Pick(Planks) } }
    object { Block(<-0.50, -0.19, -0.64>, <0.50, 0.19, -0.58>, 0.015, 0) texture { BronzePlate } }
    #for (I, 0, 3)
      cylinder {
        <(mod(I, 2)*2 - 1)*0.42, (floor(I/2)*2 - 1)*0.15, -0.6>,
        <(mod(I, 2)*2 - 1)*0.52, (floor(I/2)*2 - 1)*0.24, -0.34>,
        0.018 texture { Iron }
      }
    #end
    #for (I, 0, 2)
      object {
        Block(<-0.03, -0.28, -0.05>, <0.03, 0.28, 0.05>, 0.01, 0) rotate x*(I*60 + 15) translate <-0.60, 0, -0.70>
        texture { BronzePlate }
      }
    #end
    translate z*0.84
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 44)
  Cliffs(0.82, 0.82, 0.05, -1.8, 0.03, 0.92, 0)
  Cliffs(0.42, 0.42, -0.42, -1.9, 0.92, 1.72, 0)
  // the doors through which machines come and go
  union {
    box { <-0.46, -0.1, 0>, <0.46, 0.02, 0.56> texture { Dark } }
    #for (S, -1, 1, 2)
      Hewn(<S*0.46, -0.1, 0>, <S*0.60, 0.14, 0.62>)
      object { Block(<S*0.24, 0, 0>, <S*0.46, 0.05, 0.56>, 0.012, 0) texture { Patina } }
    #end
    Hewn(<-0.64, -0.1, 0.56>, <0.64, 0.18, 0.70>)
    object { HammerSign scale 0.20 translate <0, 0.20, 0.53> texture { BronzePlate } }
    OnFront(-0.42, 0, 1.0)
  }
  object { Portal(0.34, 0.44) OnFront(0.05, -0.55, 0.03) }
  object { Light(0.14, 0.24) OnFront(0.05, 0.25, 0.42) } object { Light(0.14, 0.24) OnFront(0.05, 0.70, 0.42) }
  // the ship at its mast
  #local P = <-0.62, -0.62, 1.77>;
  object { Airship() scale 0.98 rotate z*-34 translate <P.x, P.y, TopHeight(P.x, P.y) - 1.52> }
  #for (S, -1, 1, 2)
    Beam(P + <S*0.62, -S*0.62, 0>, P + <S*0.52, -S*0.52, 0.62>, 0.09, 0.09)
    Chain(P + <S*0.72, -S*0.50, 0.02>, P + <S*0.50, -S*0.38, 0.72>)
  #end
  object { DwarfFlying() scale 0.44 rotate z*30 translate <0.44, -0.36, 1.04> }
  object { Ladder(<0.86, -0.62, 0.03>, <0.84, -0.62, 1.0>, 0.2) }
  object { Gear(0.24, 10) OnRight(<0.95, -0.95, 0.42>) }
  object { Barrel(0.26) translate <0.30, 1.10, 0.03> } object { Barrel(0.22) translate <0.56, 1.06, 0.03> }
  object { Crate(0.26) translate <1.06, 0.42, 0.03> } object { Crate(0.2) translate <1.10, 0.10, 0.03> }
  object { ClanBanner(0.9, RaceColour) rotate z*-45 translate <-1.12, 1.10, 0.03> }
}
