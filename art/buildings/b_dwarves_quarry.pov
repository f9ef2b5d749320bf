// make: size=512x484
// A gallery into the mountain: what the steps above give is let down by the lift.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()
#macro Ashlar(S, P)
  object { Block(<-S*0.62, -S*0.5, 0>, <S*0.62, S*0.5, S*0.8>, 0.018, 0.006) texture { Pick(Carved) } translate P }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 24)
  #declare Raw = 1; #declare PillarWide = 0;
  #local Top = TopHeight(-1.0, -1.0) - 0.30;
  Cliffs(0.85, 0.95, -0.05, -1.5, 0.03, 0.88, 0)
  Cliffs(0.62, -0.35, -0.62, -1.7, 0.86, 1.20, 0)
  Cliffs(0.20, -0.80, -1.0, -2.0, 1.18, Top, 0)
  object { Tunnel(0.62, 0.62) OnFront(-0.05, 0.05, 0.03) }
  Rails(<0.0, 0.0, 0.03>, <1.18, 1.18, 0.03>)
  union {
    object { Wagon(0.62) }
    #for (I, 0, 4) Ashlar(Roll(0.17, 0.23), <-0.16 + 0.16*mod(I, 3), -0.08 + 0.14*floor(I/3), 0.40>) #end
    rotate z*45 translate <0.66, 0.66, 0.05>
  }
  // the lift
  #local M = <0.40, -0.86, 0.88>; #local Nose = M + <0.62, 0.30, 1.22>;
  #for (S, -1, 1, 2) Beam(M + <S*0.24, -S*0.24, 0>, M + z*1.16, 0.11, 0.11) #end
  Beam(M + <-0.30, -0.22, 0>, M + z*1.16, 0.11, 0.11) Beam(M + <-0.42, -0.20, 0.80>, Nose, 0.14, 0.14)
  object { Gear(0.34, 12) rotate z*-45 translate M + <0.14, 0.14, 0.62> }
  object { Gear(0.17, 8) rotate z*-45 translate Nose + <0.04, 0.04, 0> }
  Chain(Nose + <0.06, 0.06, -0.1>, <Nose.x + 0.06, Nose.y + 0.06, 1.02>)
  Ashlar(0.42, <Nose.x + 0.06, Nose.y + 0.06, 0.68>)
  // blocks, cut and counted
  #for (I, 0, 5) Ashlar(0.27, <-0.98 + mod(I, 3)*0.36, 1.12 - floor(I/3)*0.02, 0.03 + floor(I/3)*0.22>) #end
  Ashlar(0.27, <-0.60, 1.10, 0.47>)
  object { ClanBanner(0.95, RaceColour) rotate z*-45 translate <-1.16, 0.98, 0.03> }
  #for (I, 0, 3) Ashlar(0.27, <1.12, 0.42 - mod(I, 2)*0.36, 0.03 + floor(I/2)*0.22>) #end
  object { Ladder(<-0.62, 0.72, 0.03>, <-0.72, 0.60, 1.02>, 0.16) }
  #for (I, 0, 12) Boulder(<0.09, 0.09, 0.07>*Roll(0.8, 1.7), <Roll(-0.6, 0.3), Roll(0.72, 0.98), 0.05>, Bedrock) #end
}
