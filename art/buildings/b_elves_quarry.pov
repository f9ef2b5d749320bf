// make: size=512x480
// The singing rock: an arch of pale stone, strung like a harp
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Pale = PaverFamily(<0.68, 0.70, 0.69>, 1.4)
#declare Strata = Grain(<0.36, 0.37, 0.38>, <0.56, 0.58, 0.58>, <0.74, 0.75, 0.72>)
#declare Feet = array[7] {
  <-1.02, 0.34, -0.1>, <-0.98, 0.26, 0.55>, <-0.82, 0.02, 1.12>, <-0.45, -0.36, 1.46>, <0.02, -0.80, 1.32>,
  <0.24, -0.98, 0.70>, <0.30, -1.04, -0.1>
};
#declare Widths = array[7] { 0.44, 0.34, 0.29, 0.25, 0.25, 0.30, 0.40 };
#declare Arch = Grow(Feet, Widths, 5, 0)
#declare Crest = At(0.26, 0.19, -0.8);
#declare Stem = array[4] { <-0.78, -0.04, 1.25>, <-0.72, -0.10, 1.55>, <-0.95, 0.05, 1.75>, Crest };
#declare StemWidths = array[4] { 0.13, 0.10, 0.08, 0.05 };
union {
  Plot(1.38, Turf) Rim(1.38, 40)
  object { Arch texture { Strata } }
  #for (I, 0, 13)
    #local S = Roll(0.28, 0.55); #local Left = mod(I, 2);
    Boulder(S*<1.1, 1.1, 0.9>, (Left ? <-1.0, 0.32, S*0.2> : <0.28, -0.98, S*0.2>) +
        <Roll(-0.22, 0.32), Roll(-0.22, 0.32), 0>, Pale)
  #end
  #declare Rise = spline { natural_spline #for (I, 0, 6) I/6, Feet[I] #end }
  #for (I, 0, 40)
    #local T = 0.03 + 0.94*I/40; #local S = Roll(0.34, 0.50);
    object {
      Rubble[mod(I, 6)] scale S*<1.0, 1.0, Roll(0.6, 0.9)> rotate <Roll(-5, 5), Roll(-5, 5), Roll(-12, 12)>
      translate Rise(T) + vrotate(<Roll(0.08, 0.20), 0, Roll(-0.16, 0.18)>, z*Roll(10, 80)) texture { Pick(Pale) }
    }
  #end
  // strings between the arch and its sounding stone
  object { Block(<-0.80, -0.16, 0>, <0.78, 0.16, 0.20>, 0.05, 0.02) texture { Pale[1] } ToViewer(<-0.35, -0.35, 0.03>) }
  #for (I, 0, 7)
    #local P = <-0.35, -0.35, 0.2> + vrotate(<-0.63 + I*0.18, 0, 0>, z*-45);
    #local Hit = trace(Arch, P, z); #if (Hit.z > 0.2) cylinder { P, Hit, 0.016 texture { Gold } } #end
    sphere { P + z*0.03, 0.032 texture { Gold } }
  #end
  // an old tree grips the rock
  union {
    Grow(Stem, StemWidths, 5, 0.06)
    Bough(<-0.85, 0.0, 1.62>, <-0.6, -0.3, 1.85>, At(0.44, 0.16, -1.0), 0.06, 0.03)
    Bough(<-0.78, -0.02, 1.40>, <-0.55, 0.05, 1.35>, <-0.52, 0.06, 0.95>, 0.06, 0.015)
    Bough(<-0.80, 0.0, 1.40>, <-0.92, 0.35, 1.30>, <-0.86, 0.42, 0.75>, 0.06, 0.015)
    Bough(<-0.76, -0.05, 1.38>, <-0.45, -0.15, 1.60>, <-0.22, -0.42, 1.50>, 0.05, 0.015)
    texture { OldBark }
  }
  Foliage(<0.27, 0.52, 0.36>, <0.62, 0.78, 0.40>)
  Crown(0.24, 0.130, -0.8, 1.15, 0.40, 5) Crown(0.46, 0.150, -1.1, 0.62, 0.26, 4)
  // cut stone, and chimes made of it
  #for (I, 0, 7)
    object {
      Block(<-0.15, -0.14, 0>, <0.15, 0.14, 0.21>, 0.02, 0.006) texture { Pick(Pale) } rotate z*Roll(-4, 4)
      translate <0.34 + mod(I, 3)*0.33 + (I > 5)*0.17, 0.72 + mod(floor(I/3), 2)*0.32, 0.03 + 0.215*(I > 5)>
    }
  #end
  union {
    Bough(<-0.42, 0, 0>, <-0.42, 0, 0.62>, <0, 0, 0.66>, 0.035, 0.03)
    Bough(<0.42, 0, 0>, <0.42, 0, 0.62>, <0, 0, 0.66>, 0.035, 0.03)
    #for (I, 0, 4)
      cylinder { <-0.28 + I*0.14, 0, 0.40>, <-0.28 + I*0.14, 0, 0.60>, 0.006 texture { Straw } }
      object {
        Block(<-0.045, -0.02, 0.10 + I*0.05>, <0.045, 0.02, 0.42>, 0.012, 0) texture { Pick(Pale) }
        translate x*(-0.28 + I*0.14)
      }
    #end
    texture { OldBark } translate <-0.62, 0.98, 0.03>
  }
  object { Cart(0.42) rotate z*100 translate <1.08, -0.12, 0.03> }
  object { Block(<-0.1, -0.1, 0>, <0.12, 0.1, 0.16>, 0.02, 0.005) texture { Pale[2] } translate <1.04, -0.12, 0.24> }
  #for (I, 0, 12) Boulder(<0.1, 0.1, 0.08>*Roll(0.7, 1.5), <Roll(-0.2, 1.2), Roll(0.25, 0.6), 0.05>, Pale) #end
  Tufts(<-1.2, 0.7, 0.03>, <1.2, 1.2, 0.03>, 30, 0.07)
  Flowers(<-1.2, 0.7, 0.03>, <0.1, 1.2, 0.03>, 14, <0.96, 0.95, 0.90>)
}
