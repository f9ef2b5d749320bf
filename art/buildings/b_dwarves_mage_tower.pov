// make: size=512x640
// A hammer as high as a tower: its runes glow while somebody reads them.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// A great rune, 1 high, set into a wall
#macro GreatRune(I, S)
  union {
    Hewn(<-0.46, -0.05, -0.14>, <0.46, 0.035, 1.14>) object { Rune(I, 1) scale <0.95, 1.3, 1> translate y*0.02 } scale S
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 40)
  #declare PillarWide = 0;
  Cliffs(0.62, 0.62, 0.30, -1.9, 0.03, 0.42, 0)
  #declare PillarWide = 0.22;
  Keep(<-0.95, -0.95, 0.42>, <0.22, 0.22, 1.75>, 0)
  #local Low = 1.78; #local High = 2.62;
  #declare PillarWide = 0; Keep(<-1.26, -1.00, Low>, <0.92, 0.27, High>, 0)
  #for (S, -1, 1, 2)
    #local X = (S < 0 ? -1.15 : 0.84);
    object { Block(<X - 0.15, -1.10, Low - 0.10>, <X + 0.15, 0.37, High + 0.20>, 0.04, 0) texture { BronzePlate } }
    object { Block(<X - 0.09, -1.13, Low - 0.04>, <X + 0.09, 0.40, High + 0.14>, 0.03, 0) texture { Patina } }
  #end
  object { Portal(0.38, 0.50) translate <-0.52, 0.24, 0.50> }
  #for (I, 0, 2) Hewn(<-0.80, 0.5, 0.03>, <-0.24, 1.10 - I*0.15, 0.15 + I*0.13>) #end
  object { GreatRune(0, 0.40) translate <-0.52, 0.26, 1.28> } object { GreatRune(1, 0.44) OnRight(<0.26, -0.36, 1.20>) }
  object { GreatRune(2, 0.44) OnRight(<0.26, -0.36, 0.60>) }
  #for (I, 0, 2) object { GreatRune(I + 1, 0.52) translate <-0.68 + I*0.52, 0.30, Low + 0.17> } #end
  object { GreatRune(3, 0.52) OnRight(<1.01, -0.36, Low + 0.17>) }
  // the fire above, in the middle of the picture
  #local P = <-0.42, -0.42, High + 0.05>; #local Tip = TopHeight(P.x, P.y);
  cone { P, 0.20, P + z*0.20, 0.34 texture { BronzePlate } } cylinder { P + z*0.18, P + z*0.21, 0.30 texture { Ember } }
  #for (I, 0, 4)
    object {
      Crystal((Tip - P.z - 0.1)*(I ? 0.6 : 1), <1.0, 0.62, 0.20>) rotate (I ? <0, 22, 0> : 0) rotate z*(I*90 + 20)
      translate P + z*0.1
    }
  #end
  #for (I, 0, 5)
    #local Q = array[6] { <0.98, 0.62, 0.50>, <0.98, 0.10, 0.62>, <0.92, -0.45, 0.44>, <0.42, 1.02, 0.46>, <-1.08,
        0.92, 0.60>, <0.0, 1.14, 0.40> };
    union {
      object { Block(<-0.14, -0.07, 0>, <0.14, 0.07, Q[I].z>, 0.03, 0.015) texture { Pick(Bedrock) } }
      object { Rune(I, Q[I].z*0.55) translate <0, 0.075, Q[I].z*0.25> } rotate z*-45 translate <Q[I].x, Q[I].y, 0.02>
    }
  #end
}
