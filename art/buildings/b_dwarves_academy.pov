// make: size=512x512
// What dwarves know is written in stone: two tablets of it, and a hall behind them for the rest.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// A tablet with a round head, 1 wide and High high, its runes in rows
#macro Tablet(High)
  union {
    #for (K, 0, 1)
      union {
        object { Block(<-0.5, -0.16, 0>, <0.5, 0, High - 0.5>, 0.02, 0.006) }
        cylinder { <0, -0.16, High - 0.5>, <0, 0, High - 0.5>, 0.5 }
        #if (K) scale <0.86, 1, 0.93> translate <0, 0.03, High*0.03> texture { Carved[6] }
          #else texture { Carved[0] } #end
      }
    #end
    #local Rows = floor((High - 0.15)/0.285);
    #for (R, 0, Rows - 1)
      #local N = (R = Rows - 1 ? 1 : 3);
      #for (I, 0, N - 1)
        object { Rune(I*2 + R*4 + (R > 2), 0.225) translate <(I - (N - 1)/2)*0.27, 0.03, 0.08 + R*0.285> }
      #end
    #end
  }
#end
union {
  Plot(1.38, Slabs) Rim(1.38, 30) Flags(<-0.2, 0.3, 0.03>, <1.24, 1.24, 0.03>, 0.24)
  Cliffs(0.92, 0.92, 0.02, -1.6, 0.03, 0.86, 0)
  #local F = -0.52; #local Top = TopHeight(F/2, F/2) - 1.08;
  #for (S, -1, 1, 2)
    object { Tablet(Top) scale <0.98, 1, 1> rotate x*6 rotate z*S*-9 translate <S*0.58, 0, 0> OnFront(F, 0, 0.90) }
  #end
  object { Portal(0.42, 0.50) OnFront(0.02, 0, 0.03) }
  #for (S, -1, 1, 2)
    object { Light(0.18, 0.30) OnFront(0.02, S*0.82, 0.34) }
    union {
      object { Pillar(0.18, 0.50) } cone { z*0.50, 0.10, z*0.60, 0.17 texture { BronzePlate } }
      sphere { 0, 0.14 scale <1, 1, 0.6> translate z*0.60 texture { Ember } }
      translate <0.45 + S*0.50, 0.45 - S*0.50, 0.03>
    }
  #end
  // copper over the reading rooms
  #for (S, -1, 1, 2)
    union {
      Hewn(<-0.26, -0.26, 0>, <0.26, 0.26, 0.12>)
      sphere { 0, 0.27 scale <1, 1, 0.95> translate z*0.12 texture { Patina } }
      torus { 0.26, 0.03 rotate x*90 translate z*0.13 texture { BronzePlate } }
      sphere { z*0.40, 0.045 texture { Gold } }
      translate (S < 0 ? <-1.0, 0.62, 0.93> : <0.62, -1.0, 0.93>)
    }
  #end
  // a book of stone, open where the last reader left it
  union {
    Hewn(<-0.24, -0.16, 0>, <0.24, 0.16, 0.26>)
    union {
      #for (S, -1, 1, 2)
        union {
          object { Block(<0, -0.17, 0>, <0.27, 0.17, 0.05>, 0.01, 0) texture { Ivory } }
          #for (I, 0, 2) box { <0.05, -0.12 + I*0.10, 0.04>, <0.22, -0.08 + I*0.10, 0.056> texture { Ember } } #end
          rotate y*-12 scale <S, 1, 1>
        }
      #end
      rotate x*-24 translate z*0.32
    }
    rotate z*-45 translate <0.92, 0.92, 0.05>
  }
  object { ClanBanner(0.9, RaceColour) rotate z*-45 translate <-0.95, 1.16, 0.03> }
  object { ClanBanner(0.9, RaceColour) rotate z*-45 translate <1.16, -0.95, 0.03> }
}
