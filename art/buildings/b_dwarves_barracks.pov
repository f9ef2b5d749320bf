// make: size=512x516
// Halls of shields: whoever serves here hangs his own beside the portal.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()
union {
  Plot(1.38, Earth) Rim(1.38, 30)
  #local Top = TopHeight(-0.85, -0.85) - 0.05;
  Cliffs(0.84, 0.84, 0.0, -1.5, 0.03, 1.0, 0.14)
  object { Portal(0.42, 0.56) OnFront(0, 0, 0.03) }
  #for (S, -1, 1, 2)
    object { ClanShield(0.36, (S < 0 ? <0.62, 0.20, 0.14> : <0.16, 0.46, 0.44>)) OnFront(0, S*0.86, 0.55) }
  #end
  #declare Raw = 1; #declare PillarWide = 0;
  Cliffs(0.34, 0.34, -0.78, -1.7, 1.0, Top, 0)
  object { ClanShield(0.52, RaceColour) OnFront(-0.78, 0, Top - 0.24) }
  object { ClanShield(0.32, <0.16, 0.46, 0.44>) OnFront(-0.78, -0.82, Top - 0.32) }
  StackAt(0.70, 0.25, -0.78, 1.0, 0.36)
  #for (S, -1, 1, 2) object { ClanBanner(0.95, RaceColour) rotate z*-45 translate <S*1.13, -S*1.13, 0.03> } #end
  #for (I, 0, 2) object { Dummy(0.48) rotate z*-45 translate <0.26 + I*0.34, 1.10 - I*0.34, 0.03> } #end
  object { Rack(0.56, 4) rotate z*-45 translate <-0.86, 1.14, 0.03> }
  object { Barrel(0.26) translate <1.14, -0.30, 0.03> }
}
