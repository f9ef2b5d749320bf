// make: size=512x448
#include "kit.inc"
BuildingFrame()
// A rough face of rock: big blocks in steps that rise towards the back
#declare Rocks = StoneFamily(<0.74, 0.70, 0.64>, 1.1)
#macro Rock(Size, P)
  object {
    Rubble[floor(Roll(0, 5.99))] scale Size*<Roll(0.95, 1.1), Roll(0.95, 1.1), Roll(0.95, 1.05)>
    rotate <Roll(-4, 4), Roll(-4, 4), Roll(-10, 10)> translate P texture { Pick(Rocks) }
  }
#end
#declare Mast = <-0.42, 0.30, 0>;
#declare Tip = TopHeight(-0.55, 0.05);
union {
  Plot(1.38, Earth) Rim(1.38, 24)
  #for (I, 0, 5) #for (J, 0, 5)
    #local D = I + J; #local High = max(0, 1.12 - 0.15*D - 0.06*abs(I - J) + Roll(-0.10, 0.10));
    #if (D < 6) Rock(<0.44, 0.44, High>, <-1.08 + I*0.39, -1.08 + J*0.39, High/2 + 0.02>) #end
  #end #end
  Tufts(<-1.2, -1.2, 1.06>, <-0.7, -0.7, 1.08>, 14, 0.13) object { Bush(0.2, OakGreen) translate <-0.72, -1.1, 0.86> }
  object { Conifer(0.5, PineGreen) translate <-1.06, -0.98, 1.04> }
  // cut blocks, ready to go
  #for (I, 0, 2)
    #for (J, 0, 1)
      object {
        Block(<0, 0, 0>, <0.27, 0.24, 0.2>, 0.018, 0.006) texture { Pick(Stones) }
        translate <0.50 + I*0.29, 0.72 + J*0.26, 0.03>
      }
    #end
  #end
  #for (I, 0, 1)
    object {
      Block(<0, 0, 0>, <0.27, 0.24, 0.2>, 0.018, 0.006) texture { Pick(Stones) } rotate z*4
      translate <0.63 + I*0.29, 0.80, 0.235>
    }
  #end
  // the crane
  #for (S, -1, 1, 2) Beam(Mast + <S*0.3, 0.25, 0.03>, Mast + z*(Tip*0.62), 0.08, 0.08) #end
  Beam(Mast + <0, -0.3, 0.03>, Mast + z*(Tip*0.62), 0.08, 0.08)
  Beam(Mast + z*0.03, Mast + z*(Tip*0.72), 0.11, 0.11)
  #local Nose = <0.28, 0.42, Tip*0.98>; #local Tail = Mast + <-0.34, -0.06, Tip*0.50>;
  Beam(Tail, Nose, 0.1, 0.1) object { Wheel(0.12) rotate z*45 translate Nose + <0.02, 0.02, -0.02> }
  cylinder { Nose + <0.08, 0.02, -0.05>, <Nose.x + 0.08, Nose.y + 0.02, 0.86>, 0.014 texture { Straw } }
  #for (S, -1, 1, 2)
    cylinder {
      <Nose.x + 0.08, Nose.y + 0.02, 0.88>, <Nose.x + 0.08 + S*0.14, Nose.y + 0.02, 0.70>, 0.010 texture { Straw }
    }
  #end
  object {
    Block(<-0.17, -0.13, 0>, <0.17, 0.13, 0.23>, 0.018, 0.006) texture { Stones[1] }
    translate <Nose.x + 0.08, Nose.y + 0.02, 0.47>
  }
  object { Wheel(0.2) rotate z*0 translate Mast + <0.06, 0.10, 0.42> }
  // tools and rubble
  object { Cart(0.45) rotate z*-90 translate <-0.92, 0.98, 0.03> }
  #for (I, 0, 6) Rock(<0.11, 0.1, 0.1>, <-0.92 + Roll(-0.1, 0.1), 0.98 + Roll(-0.15, 0.15), 0.30>) #end
  #for (I, 0, 12) Rock(<0.1, 0.1, 0.08>*Roll(0.6, 1.4), <Roll(-0.4, 1.2), Roll(0.25, 0.62), 0.05>) #end
  object { Crate(0.2) translate <1.14, 0.12, 0.03> } object { Barrel(0.2) translate <1.16, -0.14, 0.03> }
  Bar(<0.1, 1.02, 0.04>, <0.22, 0.92, 0.46>, 0.03, 0.03, Planks)
  object {
    Block(<-0.17, -0.02, -0.025>, <0.17, 0.02, 0.025>, 0.01, 0) texture { Iron } rotate z*40
    translate <0.22, 0.92, 0.46>
  }
  object { Ladder(<0.46, -0.24, 0.03>, <0.20, -0.46, 0.75>, 0.15) }
}
