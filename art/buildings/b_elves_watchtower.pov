// make: size=512x704
// The watching bough: a lookout far out on the longest limb of a bent tree
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Foot = <-0.78, 0.16, 0>; #declare Top = At(0.25, 0.21, -0.8);
#declare Path = array[5] { Foot, <-0.66, 0.06, 0.75>, <-0.92, 0.14, 1.55>, <-0.84, 0.12, 2.25>, Top };
#declare Widths = array[5] { 0.46, 0.33, 0.27, 0.24, 0.11 };
#declare Elder = Grow(Path, Widths, 7, 0.24)
#declare Lookout = At(0.755, 0.285, -0.2);
#declare LimbPath = array[4] { <-0.86, 0.12, 1.75>, <-0.40, -0.20, 2.20>, <0.15, -0.55, 2.18>, Lookout - z*0.05 };
#declare LimbWidths = array[4] { 0.24, 0.18, 0.14, 0.08 };
union {
  Plot(1.38, Turf) Rim(1.38, 46) Tufts(<-1.2, -1.2, 0.03>, <1.2, 1.2, 0.03>, 60, 0.08)
  object { Elder texture { OldBark } }
  union {
    Roots(Foot, 0.44, 0.5, -60, 30, 4) Roots(Foot, 0.44, 0.4, 70, 130, 2) Grow(LimbPath, LimbWidths, 6, 0.05)
    texture { OldBark }
  }
  // steps around the trunk
  #for (I, 0, 15)
    #local Q = Foot*<1, 1, 0> + <-0.02, -0.02, 0.20 + I*0.112>; #local A = -60 + I*24;
    #if (mod(A + 360, 360) < 150 | mod(A + 360, 360) > 290)
      OnBark(Elder, object { Block(<-0.10, -0.12, 0>, <0.10, 0.17, 0.045>, 0.012, 0.003) texture { Pick(Planks) } },
          0.1, Q, A)
    #end
  #end
  object { Bough(<-0.86, 0.12, 2.05>, <-1.1, 0.5, 2.2>, At(0.10, 0.37, -0.2), 0.12, 0.04) texture { OldBark } }
  Foliage(<0.36, 0.58, 0.28>, <0.92, 0.84, 0.40>)
  Crown(0.26, 0.135, -0.8, 1.55, 0.60, 6) Crown(0.12, 0.355, -0.2, 0.62, 0.28, 4)
  Cloud(At(0.60, 0.36, -0.6), <0.24, 0.24, 0.12>)
  // the lookout, its roof one great leaf
  object { Deck(0.52, 0.26) translate Lookout }
  object {
    Bough(0*x, <0.02, 0.02, 0.6>, <-0.10, -0.10, 1.02>, 0.05, 0.03) texture { OldBark }
    translate Lookout + <-0.30, -0.30, 0>
  }
  #for (I, 0, 6)
    object {
      RoofLeaf(0.72, 0.50, 0.12, <0.82, 0.46, 0.20>*Roll(0.88, 1.12)) rotate y*22 rotate z*(I*51 + 20)
      translate Lookout + <-0.20, -0.20, 1.04 + 0.012*mod(I, 3)>
    }
  #end
  cone { Lookout + <-0.20, -0.20, 1.04>, 0.05, Lookout + <-0.20, -0.20, 1.28>, 0.004 texture { Gold } }
  object { ElfArcher() scale 0.36 rotate z*28 translate Lookout + <0.10, 0.08, 0.02> }
  object { LeafBanner(0.34, 0.74) ToViewer(Lookout + <0.36, 0.36, -0.02>) }
  object { Ladder(Lookout + <0.28, -0.34, -0.02>, <Lookout.x + 0.30, Lookout.y - 0.30, 0.03>, 0.17) }
  DoorInBark(Elder, 0.34, 0.60, Foot + z*0.03, 50) OnBark(Elder, RoundWindow(0.10), 0.16, <-0.70, 0.08, 0.95>, 44)
  OnBark(Elder, RoundWindow(0.09), 0.16, <-0.90, 0.13, 1.45>, 66)
  // a great horn on its rest, beacon, arrows
  union {
    #for (I, 0, 7)
      #local T = I/8; #local Q = (I + 1)/8;
      cone { <0.8*T - 0.4, 0, 0.45 + 0.42*T*T>, 0.025 + 0.12*T*T, <0.8*Q - 0.4, 0, 0.45 + 0.42*Q*Q>, 0.025 + 0.12*Q*Q }
    #end
    torus { 0.145, 0.022 rotate z*90 rotate y*-44 translate <0.40, 0, 0.87> texture { Gold } }
    Limb(<-0.1, -0.12, 0>, 0.03, <-0.05, 0, 0.46>, 0.025) Limb(<-0.1, 0.12, 0>, 0.03, <-0.05, 0, 0.46>, 0.025)
    Limb(<0.22, 0, 0>, 0.03, <0.12, 0, 0.56>, 0.025)
    texture { Horn } rotate z*-20 translate <0.35, 0.86, 0.03>
  }
  object { Hearth(0.18) translate <-0.55, 1.00, 0.03> } object { Drop(At(0.50, 0.37, -0.2), 0.22, 0.06, Candle) }
  object { LogPile(0.42, 0.06, 3) rotate z*60 translate <1.04, 0.62, 0.03> }
  object { Bush(0.16, OakGreen) translate <0.95, -0.95, 0.03> }
  SteppingStones(<-0.30, 0.60, 0>, <0.95, 1.15, 0>, 0.16)
}
