// make: size=512x512
#declare Race = "dwarves";
#include "kit.inc"
MapFrame(2.6)
#declare Lava = texture {
  pigment { gradient z color_map { [0 srgb <1.0, 0.78, 0.28>] [1 srgb <1.0, 0.36, 0.08>] } scale 0.7 }
  finish { emission 0.7 diffuse 0.3 }
}
#declare Glow = Lava
#declare Bronze = TileFamily(<0.56, 0.36, 0.18>, 1.2);
#declare Coal = PaverFamily(<0.44, 0.45, 0.49>, 1);
union {
  Patch(2.6, Earth)
  Cover(SlateTile, TileFamily(<0.32, 0.36, 0.42>, 1.4), 0.22, 0.19)
  // low thick walls with square towers
  StoneBox(<-1.5, -1.5, 0>, <1.5, 1.5, 0.72>) union { Battlement(2.9, 0.2, 0.22, 7) translate <-1.45, 1.38, 0.72> }
  union { Battlement(2.9, 0.2, 0.22, 7) rotate z*-90 translate <1.38, 1.45, 0.72> }
  #local T = array[3] { <-1.4, 1.4, 0>, <1.4, -1.4, 0>, <1.4, 1.4, 0> };
  #for (I, 0, 2)
    union {
      StoneBox(<-0.38, -0.38, 0>, <0.38, 0.38, 1.12>)
      object { Block(<-0.46, -0.46, 1.12>, <0.46, 0.46, 1.26>, 0.04, 0) texture { Coal[1] } }
      HipRoof(<-0.46, -0.46, 0>, <0.46, 0.46, 0>, 1.25, 0.48, 0.46, 0)
      object { ArchWindow(0.07, 0.2) OnLeft(<0, 0.40, 0.56>) } object { ArchWindow(0.07, 0.2) OnRight(<0.40, 0, 0.56>) }
      translate T[I]
    }
  #end
  // the great forge: a stepped house with a burning mouth and two stacks
  StoneBox(<-1.15, -1.15, 0.7>, <0.85, 0.85, 1.5>)
  object { Block(<-1.24, -1.24, 1.48>, <0.94, 0.94, 1.62>, 0.04, 0) texture { Coal[1] } }
  StoneBox(<-0.9, -0.9, 1.6>, <0.55, 0.55, 2.15>) Cover(SlateTile, Bronze, 0.22, 0.19)
  HipRoof(<-1.05, -1.05, 0>, <0.70, 0.70, 0>, 2.10, 0.72, 0.6, 0)
  union {
    box { <-0.30, -0.05, 0>, <0.30, 0.05, 0.34> texture { Lava } }
    cylinder { <0, -0.05, 0.34>, <0, 0.05, 0.34>, 0.30 texture { Lava } }
    union { ArchStones(0.30, 0.22, 9) translate <0, 0.05, 0.34> }
    #for (I, 0, 4) box { <-0.25 + I*0.12, 0.05, 0>, <-0.22 + I*0.12, 0.08, 0.58> texture { Iron } } #end
    OnLeft(<-0.15, 0.87, 0.78>)
  }
  union {
    box { <-0.22, -0.05, 0>, <0.22, 0.05, 0.30> texture { Lava } }
    cylinder { <0, -0.05, 0.30>, <0, 0.05, 0.30>, 0.22 texture { Lava } }
    union { ArchStones(0.22, 0.2, 9) translate <0, 0.05, 0.30> } OnRight(<0.87, -0.15, 0.82>)
  }
  #for (I, 0, 1)
    union {
      Drum(0.30, 0.23, 1.5, 3.35 - I*0.5) cylinder { z*(3.30 - I*0.5), z*(3.44 - I*0.5), 0.30 texture { Iron } }
      cylinder { z*(3.35 - I*0.5), z*(3.45 - I*0.5), 0.2 texture { Lava } }
      torus { 0.28, 0.04 rotate x*90 translate z*2.4 texture { Iron } }
      translate (I ? <0.55, -0.95, 0> : <-0.95, 0.35, 0>)
    }
  #end
  // a hammer over the gate, banners, coal
  union {
    box { <-0.30, -0.02, 0>, <0.30, 0.04, 0.42> texture { Dark } }
    cylinder { <0, -0.02, 0.42>, <0, 0.04, 0.42>, 0.30 texture { Dark } }
    union { ArchStones(0.30, 0.2, 9) translate <0, 0.04, 0.42> }
    #for (I, 0, 5) box { <-0.26 + I*0.1, 0.04, 0.02>, <-0.23 + I*0.1, 0.07, 0.66> texture { Iron } } #end
    OnLeft(<-0.1, 1.52, 0.02>)
  }
  union {
    object { Block(<-0.035, -0.03, -0.30>, <0.035, 0.03, 0.20>, 0.01, 0) texture { Pick(Planks) } }
    object { Block(<-0.22, -0.07, 0.14>, <0.22, 0.07, 0.36>, 0.03, 0) texture { Gold } } scale 1.3
    OnLeft(<-0.1, 1.02, 1.85>)
  }
  object { Pennant(0.36, 0.62, RaceColour) OnLeft(<-0.82, 1.52, 0.72>) }
  object { Pennant(0.36, 0.62, RaceColour) OnLeft(<0.66, 1.52, 0.72>) }
  object { Pennant(0.36, 0.62, RaceColour) OnRight(<1.52, 0.4, 0.72>) }
  object { Pennant(0.36, 0.62, RaceColour) OnRight(<1.52, -0.5, 0.72>) }
  #for (I, 0, 16) Boulder(<0.3, 0.3, 0.26>*Roll(0.5, 1.2), vrotate(<Roll(1.95, 2.15), 0, 0.06>, z*(I*24)), Coal) #end
}
