// make: size=200x200 cut=stand
// A bough was asked to bend over the fire and hold the kettle.
#declare Race = "elves";
#include "kit.inc"
#include "../buildings/_elves.inc"
StandingFrame(2.78, 0.3) Daylight(true)
union {
  object { Hearth(0.24) }
  object {
    Bough(<-0.30, 0.06, 0>, <-0.36, 0.06, 0.66>, <0.02, 0, 0.56>, 0.045, 0.022) texture { PaleBark }
  }
  #for (I, 0, 4)
    object {
      Leaves scale 0.065 translate <-0.32 + I*0.07, 0.04, 0.40 + 0.07*I - 0.012*I*I> texture { Pick(GrassGreen) }
    }
  #end
  cylinder { <0.02, 0, 0.38>, <0.02, 0, 0.56>, 0.008 texture { Bent } }
  union {
    sphere { 0, 0.105 scale <1, 1, 0.9> } torus { 0.092, 0.016 rotate x*90 translate z*0.05 }
    texture { Gold } translate <0.02, 0, 0.33>
  }
}
