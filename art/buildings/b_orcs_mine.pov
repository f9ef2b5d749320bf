// make: size=512x400
// A pit with gold in its walls, a hoist of crossed trunks over it, and an oven that melts the gold
#declare Race = "orcs";
#include "kit.inc"
#include "_orcs.inc"
BuildingFrame()
#declare M = <0.02, 0.20, 0>; #declare R = 0.94;
#declare Soil = texture {
  pigment {
    // layers that lose the light as they go down
    gradient z turbulence 0.03
    color_map {
      [0 srgb <0.13, 0.07, 0.06>] [0.28 srgb <0.26, 0.14, 0.10>] [0.34 srgb <0.42, 0.24, 0.15>]
      [0.50 srgb <0.34, 0.19, 0.12>] [0.58 srgb <0.60, 0.36, 0.22>] [0.76 srgb <0.50, 0.29, 0.18>]
      [0.84 srgb <0.78, 0.52, 0.32>] [1 srgb <0.66, 0.42, 0.26>]
    }
    scale 1.4 translate z*-1.35
  }
  normal { granite 0.5 scale 0.3 } finish { diffuse 0.9 }
}
#declare Nugget = texture {
  pigment { srgb <1.0, 0.74, 0.20> } finish { diffuse 0.8 emission 0.28 specular 0.9 roughness 0.03 }
}
#declare Golds = array[1] { Nugget };
union {
  union { Camp(1.38, Trodden) clipped_by { cylinder { M - z, M + z, R inverse } } }
  // All that lies in the pit is cut off where the ground hides it.
  union {
  // terraces that go down, each with gold in its wall
  #for (J, 0, 3)
    #local Q = R*(1 - J*0.20); #local Depth = J*0.26;
    difference {
      cylinder { M - z*(Depth + 0.30), M - z*(Depth - 0.028), Q + 0.03 } cylinder { M - z*2, M + z, Q - 0.02 }
      texture { Soil }
    }
    difference {
      cylinder { M - z*(Depth + 0.30), M - z*(Depth + 0.26), Q }
      cylinder { M - z*2, M + z, Q*(J < 3 ? 1 - 0.2/(1 - J*0.2) : 0) } texture { Soil }
    }
    #for (I, 0, 13 - J*2)
      #local A = -85 - I*(190/(13 - J*2)) + Roll(-5, 5);
      Boulder(Roll(0.07, 0.17), M + vrotate(<Q - 0.01, 0, -Depth - Roll(0.07, 0.2)>, z*A), Golds)
      #if (mod(I, 2)) Boulder(Roll(0.10, 0.18), M + vrotate(<Q - 0.06, 0, -Depth - 0.24>, z*(A + 8)), Pavers) #end
    #end
  #end
  #for (I, 0, 26) Boulder(Roll(0.08, 0.17), M + vrotate(<R*sqrt(rand(Dice))*0.34, 0, -1.0>, z*Roll(0, 360)), Golds) #end
  object { Ladder(M + <-0.50, -0.42, -1.0>, M + <-0.62, -0.72, 0.12>, 0.17) }
    clipped_by { cylinder { z*-2, z*0.2, R + 0.06 matrix <1, 0, 0, 0, 1, 0, 1.2247, 1.2247, 1, M.x, M.y, 0> } }
  }
  // the hoist
  #for (I, 0, 2)
    #local D = vrotate(x, z*(I*120 + 105)); #local Foot = M + D*(R + 0.10); #local Cross = M + z*1.30;
    cone { Foot, 0.062, Foot + (Cross - Foot)*1.26 + vrotate(D, z*90)*0.08, 0.04 texture { Bark } }
  #end
  torus { 0.10, 0.045 rotate x*90 translate M + z*1.30 texture { Rope } }
  cylinder { M + z*1.28, M - z*0.05, 0.016 texture { Rope } }
  union { Basket(0.40, <1.0, 0.74, 0.2>) translate M - z*0.20 }
  // the oven
  #declare P = Seen(0.62, 0.205, -0.98);
  union {
    sphere { 0, 0.42 scale <1, 1, 0.95> translate z*0.16 } cone { z*0.4, 0.25, z*(P.z - 0.02), 0.12 }
    torus { 0.12, 0.035 rotate x*90 translate z*(P.z - 0.01) }
    Cloudy(<0.80, 0.46, 0.30>, 0.3) translate <P.x, P.y, 0>
  }
  cylinder { P, P + z*0.026, 0.10 texture { Dark } }
  #for (I, 0, 9)
    cone {
      vrotate(<0.205 - 0.0, 0, 0.56>, z*I*36), 0.03, vrotate(<0.24, 0, 0.68>, z*I*36),
      0.004 texture { Ivory } translate <P.x, P.y, 0>
    }
  #end
  sphere { <P.x + 0.26, P.y + 0.26, 0.18>, 0.13 texture { Ember } }
  // what came up
  #for (I, 0, 55)
    #local A = Roll(0, 360); #local Q = pow(rand(Dice), 0.6);
    Boulder(Roll(0.08, 0.16), <1.13, 0.46, 0.03> + vrotate(x*Q*0.21, z*A) + z*(1 - Q)*0.28, Golds)
  #end
  object { Cart(0.42) rotate z*-60 translate <1.0, -0.40, 0.03> }
  Palisade(<-1.24, -0.62, 0.03>, <-1.24, 0.40, 0.03>, 0.42, 0.055)
  object { WarBanner(1.1, Purple) translate <-1.16, 1.10, 0.03> }
  object { Totem(TopHeight(1.02, -1.02), 50) translate <1.02, -1.02, 0> }
}
