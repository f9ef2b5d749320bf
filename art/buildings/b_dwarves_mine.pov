// make: size=512x512
// The vein is why the town stands here.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()
#declare Ore = texture {
  pigment { bozo color_map { [0.2 srgb <0.93, 0.62, 0.16>] [0.8 srgb <1.0, 0.84, 0.36>] } scale 0.06 }
  finish { diffuse 0.75 specular 0.9 roughness 0.03 emission 0.12 }
}
// Gold that runs through the rock from P to Q, on a front that faces the viewer
#macro Vein(P, Q, W0, W1)
  #local N = ceil(vlength(Q - P)/0.07);
  #for (I, 0, N)
    #local T = I/N; #local W = (W0 + (W1 - W0)*T)*Roll(0.75, 1.25);
    object {
      Chunks[mod(I, 6)] scale <W*1.15, 0.16, W*0.9> rotate <Roll(-16, 16), Roll(0, 90), Roll(-20, 20)>
      translate P + (Q - P)*T + <Roll(-0.02, 0.02), Roll(-0.04, 0.01), Roll(-0.03, 0.03)> texture { Ore }
    }
  #end
#end
union {
  Plot(1.38, Earth) Rim(1.38, 30)
  #declare Raw = 1; #declare PillarWide = 0;
  #local F = -0.22; #local G = -0.72; #local High = 1.0; #local Top = TopHeight(-0.95, -0.95) - 0.18;
  Cliffs(0.78, 0.72, F, -1.7, 0.03, High, 0)
  Cliffs(0.42, -0.50, G, -1.9, High, Top, 0)
  union {
    Vein(<-1.12, 0, 0.12>, <-0.92, 0, 0.50>, 0.10, 0.18) Vein(<-0.92, 0, 0.50>, <-0.52, 0, 0.66>, 0.18, 0.22)
    Vein(<-0.52, 0, 0.66>, <-0.36, 0, High>, 0.22, 0.26) Vein(<-0.92, 0, 0.50>, <-1.06, 0, 0.86>, 0.13, 0.06)
    Vein(<-0.52, 0, 0.66>, <-0.30, 0, 0.34>, 0.13, 0.05) Vein(<-0.36, 0, High>, <0.10, 0, High - 0.08>, 0.16, 0.08)
    OnFront(F, 0, 0)
  }
  union {
    Vein(<-0.42, 0, High>, <-0.66, 0, High + 0.32>, 0.26, 0.24)
    Vein(<-0.66, 0, High + 0.32>, <-0.54, 0, Top>, 0.24, 0.20)
    Vein(<-0.66, 0, High + 0.32>, <-0.95, 0, High + 0.46>, 0.15, 0.07)
    OnFront(G, 0, 0)
  }
  object { Tunnel(0.50, 0.54) OnFront(F, 0.45, 0.03) }
  Rails(<0.22, -0.42, 0.03>, <1.22, 0.58, 0.03>)
  union {
    object { Wagon(0.62) }
    #for (I, 0, 13)
      object {
        Chunks[mod(I, 6)] scale Roll(0.12, 0.18) rotate <I*50, I*30, 0>
        translate <Roll(-0.20, 0.20), Roll(-0.12, 0.12), 0.44 + 0.07*mod(I, 2) + (I > 9 ? 0.1 : 0)> texture { Ore }
      }
    #end
    rotate z*45 translate <0.90, 0.26, 0.05>
  }
  // where it is melted
  StackAt(0.62, 0.20, -0.85, High, 0.34)
  object { Chunks[2] scale <0.5, 0.5, 0.4> translate <0.20, -0.95, High + 0.1> texture { Bedrock[4] } }
  // bars, ready to be counted
  #for (J, 0, 2)
    #for (I, 0, 2 - J)
      object {
        Block(<-0.13, -0.055, 0>, <0.13, 0.055, 0.075>, 0.014, 0) texture { Gold }
        translate <-0.62, 1.02 + (I + J*0.5)*0.13, 0.06 + J*0.078>
      }
    #end
  #end
  Hewn(<-0.82, 0.92, 0.02>, <-0.42, 1.36 - 0.04, 0.06>)
  object { Crate(0.24) translate <-1.08, 0.98, 0.03> } object { Barrel(0.26) translate <1.14, 0.30, 0.03> }
  #for (I, 0, 8)
    object {
      Chunks[mod(I, 6)] scale Roll(0.07, 0.13) rotate <I*50, I*30, 0> translate <Roll(0.85, 1.2), Roll(0.75, 1.1), 0.07>
      texture { Ore }
    }
  #end
}
