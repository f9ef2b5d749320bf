// make: size=512x512
#include "kit.inc"
BuildingFrame()
#declare Top = TopHeight(-1.18, -0.52) - 0.08;
union {
  Plot(1.38, Earth) Rim(1.38, 34)
  Flags(<-1.2, 0.14, 0.03>, <1.22, 0.5, 0.03>, 0.19)
  House(<-1.05, -1.12, 0.03>, <1.0, 0.08, 0>, 0.56, 1.08, Top - 1.08, "x")
  ChimneyAt(0.70, 0.25, -0.30, 1.4, 0.22)
  object { Door(0.36, 0.52) OnLeft(<-0.05, 0.10, 0.04>) }
  #for (I, 0, 3) object { Window(0.15, 0.2) OnLeft(<-0.82 + I*0.51, 0.12, 0.66>) } #end
  #for (I, 0, 1) object { Window(0.16, 0.2) OnRight(<1.04, -0.2 - I*0.62, 0.70>) } #end
  object { Shield(0.2, RaceColour) OnRight(<1.10, -0.52, 1.42>) }
  object { Sword(0.52) rotate y*180 rotate y*42 OnRight(<1.08, -0.36, 1.62>) }
  object { Sword(0.52) rotate y*180 rotate y*-42 OnRight(<1.08, -0.68, 1.62>) }
  object { Shield(0.11, RaceColour) OnLeft(<-0.55, 0.14, 0.34>) }
  object { Shield(0.11, RaceColour) OnLeft(<0.5, 0.14, 0.34>) }
  object { Banner(1.0, RaceColour) translate <-1.15, 0.62, 0.03> }
  object { Banner(1.0, RaceColour) translate <1.14, 0.42, 0.03> }
  // the training yard
  #for (I, 0, 2) object { Dummy(0.52) rotate z*Roll(-20, 20) translate <-0.72 + I*0.47, 0.94, 0.03> } #end
  object { Rack(0.5, 4) rotate z*-90 translate <1.12, 0.98, 0.03> }
  object { Barrel(0.22) translate <0.70, 1.14, 0.03> } object { Crate(0.2) translate <0.62, 0.60, 0.03> }
}
