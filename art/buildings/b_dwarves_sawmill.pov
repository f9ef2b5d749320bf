// make: size=512x464
// Casks of every size. The cooper lives in the first one that held.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()
union {
  Plot(1.38, Earth) Rim(1.38, 34)
  Cliffs(0.62, 0.62, -0.62, -1.75, 0.03, 0.90, 0)
  #local R = 0.78;
  union {
    object { Cask(R, 1.5) translate z*R*0.98 }
    object { Portal(0.34, 0.46) translate <0, 0.02, 0.02> }
    object { Light(0.17, 0.15) translate <0, -0.02, 1.02> }
    #for (S, -1, 1, 2) Hewn(<S*0.30, -1.3, 0>, <S*0.72, -0.1, 0.24>) #end
    rotate z*-45 translate <0.16, 0.16, 0.03>
  }
  // the finished ones wait above
  #local Big = (TopHeight(-0.66, -0.66) - 1.0)/3.92;
  #for (I, 0, 2)
    object {
      Cask(Big, 0.6) rotate z*-45
      translate <-1.0, 0.16, 0.96 + Big> + (I = 2 ? <Big*0.71, -Big*0.71, Big*1.68> : I*Big*<1.42, -1.42, 0>)
    }
  #end
  #for (I, 0, 2) object { Barrel(0.92 - I*0.22) translate <-0.02 + I*0.45, -0.86 - I*0.10, 0.95> } #end
  StackAt(0.40, 0.18, -0.20, 1.2, 0.22)
  #for (I, 0, 2)
    object {
      Cask(0.20, 0.5) translate <-1.02 + mod(I, 2)*0.38 + (I = 2 ? 0.19 : 0), 1.16, 0.22 + (I = 2 ? 0.33 : 0)>
    }
  #end
  #for (I, 0, 3)
    object { Barrel(0.52 - I*0.10) translate <1.06 - I*0.02 + (I > 1 ? 0.08 : 0), -0.42 + I*0.36 - I*I*0.012, 0.03> }
  #end
  // staves, hoops and a log on the trestle
  #for (J, 0, 3)
    #for (I, 0, 2)
      Bar(<0.02 + Roll(-0.02, 0.02), 1.0 + I*0.11, 0.06 + J*0.045>, <0.62, 1.0 + I*0.11, 0.06 + J*0.045>, 0.10, 0.035,
          Planks)
    #end
  #end
  #for (I, 0, 2)
    torus { 0.17 - I*0.03, 0.016 rotate x*90 translate <0.92, 0.98, 0.05 + I*0.03> texture { BronzePlate } }
  #end
}
