// make: size=512x464
// Each stone is laid once. The next one hangs on the hook already.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()
union {
  Plot(1.38, Earth) Rim(1.38, 50) Tufts(<-1.2, 0.3, 0.03>, <1.2, 1.2, 0.03>, 30, 0.09)
  #local Top = TopHeight(-0.75, -0.75) - 0.12; #local F = -0.10;
  Cliffs(1.16, 0.42, F, -1.1, 0.03, 1.02, 0.17)
  Cliffs(0.42, 0.18, -0.02 + F, -1.4, 0.03, Top, 0.18)
  object { Visage(0.98) OnFront(F - 0.02, -0.17, 0.18) }
  // here it is still growing
  #for (R, 0, 1)
    union { Hewn(<-0.24, -0.34, 0>, <0.24, 0.0, 0.27>) OnFront(F, 0.98 + R*0.04, 0.03 + R*0.28) }
  #end
  union { Hewn(<-0.22, -0.34, 0>, <0.22, 0.0, 0.27>) OnFront(F, 1.46, 0.03) }
  #local M = <1.02, -0.72, 0.03>;
  #for (S, -1, 1, 2) Beam(M + <S*0.12, S*0.12, 0>, M + z*1.5, 0.09, 0.09) #end
  Beam(M + <0.14, -0.14, 1.42>, M + <-0.36, 0.36, 1.52>, 0.11, 0.11)
  object { Gear(0.16, 8) rotate z*-45 translate M + z*1.2 + <0.08, 0.08, 0> }
  Chain(M + <-0.30, 0.30, 1.46>, M + <-0.30, 0.30, 1.16>)
  union { Hewn(<-0.23, -0.14, 0>, <0.23, 0.14, 0.26>) rotate z*-45 translate M + <-0.30, 0.30, 0.88> }
  #for (I, 0, 4)
    union {
      Hewn(<-0.22, -0.13, 0>, <0.22, 0.13, 0.22>)
      translate <0.64 + mod(I, 2)*0.46, 0.66 + 0.30*mod(floor(I/2), 2), 0.03 + 0.23*floor(I/4)>
    }
  #end
  union {
    Drum(0.17, 0.17, 0, 0.14) cylinder { 0, z*0.13, 0.14 Plain(<0.93, 0.91, 0.86>) } translate <0.10, 1.02, 0.03>
  }
  object { ClanBanner(0.95, RaceColour) rotate z*-45 translate <-0.95, 1.10, 0.03> }
}
