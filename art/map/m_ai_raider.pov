// make: size=512x512
#declare Race = "elves";
#include "kit.inc"
MapFrame(2.4)
#declare Leafy = TileFamily(<0.36, 0.56, 0.28>, 1.5);
#declare LeafTile = TileShape(1.0, 0.30)
// A round hut under a roof of leaves
#macro Hut(R, Z0, High) union {
  cylinder { z*Z0, z*(Z0 + High), R texture { Plaster } }
  #for (I, 0, 11) Beam(vrotate(<R, 0, Z0>, z*I*30), vrotate(<R, 0, Z0 + High>, z*I*30), 0.06, 0.06) #end
  torus { R + 0.01, 0.04 rotate x*90 translate z*(Z0 + High - 0.03) texture { Pick(Timbers) } }
  #for (I, 0, 2)
    object { ArchWindow(R*0.17, High*0.38) translate y*(R - 0.01) rotate z*(-80 + I*50) translate z*(Z0 + High*0.28) }
  #end
  Cover(LeafTile, Leafy, 0.20, 0.17) Spire(R*1.5, Z0 + High - 0.05, R*2.1)
  sphere { z*(Z0 + High + R*2.0), 0.05 texture { Gold } } } #end
#macro Deck(R, Z)
  union {
    cylinder { z*(Z - 0.08), z*Z, R texture { Pick(Planks) } }
    torus { R, 0.045 rotate x*90 translate z*(Z - 0.04) texture { Pick(Timbers) } }
    #for (I, 0, 17) Beam(vrotate(<R*0.97, 0, Z>, z*I*20), vrotate(<R*0.97, 0, Z + 0.22>, z*I*20), 0.035, 0.035) #end
    torus { R*0.97, 0.025 rotate x*90 translate z*(Z + 0.22) texture { Pick(Planks) } }
  }
#end
union {
  Patch(2.4, Turf)
  // the old tree that carries the stronghold
  union {
    Trunk(0.42, 2.4)
    #for (I, 0, 5)
      #local A = 90 + I*45; Limb(<0, 0, 1.5 + I*0.1>, 0.18, vrotate(<0.85, 0, 2.35 + mod(I, 3)*0.15>, z*A), 0.09)
    #end
    texture { Bark }
  }
  #local C = array[11] {
    <0, 0, 3.15>, <0.72, -0.5, 2.75>, <-0.75, 0.3, 2.75>, <-0.45, -0.8, 2.85>, <0.35, -1.0, 2.55>, <-1.05, -0.35, 2.5>,
        <0.42, 0.35, 3.0>, <-0.3, 0.65, 2.75>, <0.95, 0.1, 2.5>, <-0.6, -0.3, 3.3>, <0.25, -0.45, 3.35>
  };
  #for (I, 0, 10) Puff(C[I], (I = 0 ? 0.72 : Roll(0.44, 0.56)), OakGreen) #end
  object { Deck(0.98, 1.25) } object { Hut(0.50, 1.25, 0.55) translate <0.42, 0.42, 0> }
  // huts between the roots, a living fence
  object { Hut(0.42, 0.02, 0.58) translate <-1.35, 0.95, 0> }
  object { Hut(0.46, 0.02, 0.62) translate <1.25, -1.05, 0> } object { Hut(0.34, 0.02, 0.50) translate <0.15, 1.62, 0> }
  #for (I, 0, 44)
    #local A = 66 + I*7;
    #if (A < 384)
      object { Stake(Roll(0.70, 0.88), 0.075, 4) rotate z*-90 translate x*2.08 rotate z*A translate z*0.03 }
      #if (mod(I, 3) = 0) Puff(vrotate(<2.08, 0, 0.24>, z*(A + 3)), Roll(0.14, 0.2), OakGreen) #end
    #end
  #end
  #for (S, -1, 1, 2)
    union {
      Limb(<0, 0, 0>, 0.10, <-S*0.04, S*0.04, 1.0>, 0.07)
      Limb(<-S*0.04, S*0.04, 1.0>, 0.07, <-S*0.34, S*0.34, 1.45>, 0.035) texture { Bark }
      translate <1.50 + S*0.38, 1.50 - S*0.38, 0>
    }
  #end
  object { Pennant(0.34, 0.8, RaceColour) rotate z*-45 translate <1.06, 1.06, 1.16> }
  #for (S, -1, 1, 2)
    object { Pennant(0.28, 0.62, RaceColour) rotate z*(-45 + S*28) translate <0.86 + S*0.52, 0.86 - S*0.52, 1.16> }
  #end
  object { Ladder(<1.12, 0.62, 0.03>, <0.86, 0.42, 1.26>, 0.2) }
  object { Target(0.26) rotate z*-30 translate <1.32, 0.28, 0.04> } object { Rack(0.5, 3) translate <-0.5, 1.75, 0.04> }
  object { Conifer(1.2, PineGreen) translate <-1.75, -0.35, 0> }
  object { Conifer(1.3, PineGreen) translate <-0.3, -1.85, 0> } object { Hearth(0.2) translate <0.95, 1.28, 0.04> }
  Flowers(<-1.0, 1.4, 0.04>, <-0.4, 1.9, 0.04>, 12, <0.95, 0.90, 0.62>)
}
