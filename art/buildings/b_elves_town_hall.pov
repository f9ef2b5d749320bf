// make: size=1024x1024
// The whole town in one picture: the great tree with its galleries, inside a ring of living hedge.
// The hedge keeps the outline of the humans' wall, since figures meet it there.
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
TownHallFrame()
#declare E = 2.54; #declare High = 0.62;
#declare Heart = <-0.62, -0.62, 0>; #declare Top = At(0.46, 0.17, -1.6);
#declare Path = array[5] { Heart, <-0.52, -0.66, 0.9>, <-0.78, -0.62, 1.8>, <-0.60, -0.74, 2.7>, Top };
#declare Widths = array[5] { 0.86, 0.66, 0.54, 0.44, 0.26 };
#declare GreatTree = Grow(Path, Widths, 9, 0.42)
#declare Teal = <0.24, 0.56, 0.52>; #declare Amber = <0.82, 0.58, 0.22>; #declare Fern = <0.34, 0.60, 0.26>;

// One side of the hedge from the origin along x, L long, its outer face towards +y
#macro Hedge(L)
  union {
    StoneFace(L, 0, 0.24) box { <0.02, -0.28, 0>, <L, -0.04, 0.23> texture { Mortar } }
    box { <0.15, -0.28, 0>, <L - 0.15, -0.06, 0.5> texture { ShadeLeaves[2] } }
    #local N = ceil(L/0.155);
    #for (I, 0, N)
      #local X = 0.19 + I*(L - 0.38)/N;
      Puff(<X, -0.13, 0.34 + Roll(-0.03, 0.03)>, Roll(0.13, 0.16), MidLeaves)
      Puff(<min(L - 0.19, X + 0.07), -0.16, High - 0.10 + Roll(-0.03, 0.04)>, Roll(0.14, 0.17), SunLeaves)
      #if (mod(I, 3) = 0) object { Flecks scale 0.17 translate <X, -0.14, 0.42> texture { Blooms } } #end
    #end
    #for (I, 0, floor(L/0.78))
      #local X = 0.08 + I*(L - 0.14)/floor(L/0.78);
      Limb(<X, -0.06, 0>, 0.055, <X, -0.06, High + 0.12>, 0.035)
      cone { <X, -0.06, High + 0.10>, 0.05, <X, -0.06, High + 0.27>, 0.004 texture { Gold } }
    #end
    texture { Ivory }
  }
#end
// A tree that stands watch in a corner of the hedge
#macro Watcher(P)
  #local Way = array[3] { P, P + <0.03, -0.03, 0.45>, P + z*0.95 }; #local Thick = array[3] { 0.17, 0.12, 0.08 };
  object { Grow(Way, Thick, 5, 0.10) texture { PaleBark } }
  Cloud(P + z*1.12, <0.34, 0.34, 0.30>) Cloud(P + <0.06, -0.06, 1.36>, <0.20, 0.20, 0.17>)
#end
// A house of its own on the ground
#macro Cottage(P, S, C)
  union {
    object { Pod(S, C) } object { LeafDoor(S*0.62, S*1.0) rotate z*12 translate <S*0.18, S*0.94, 0> } translate P
  }
#end
union {
  box { <-E + 0.1, -E + 0.1, -0.01>, <E - 0.1, E - 0.1, 0.02> texture { Turf } }
  Tufts(<-2.1, -2.1, 0.02>, <2.1, 2.1, 0.02>, 160, 0.08)
  Flowers(<-2.0, 1.2, 0>, <1.4, 2.1, 0>, 60, <0.97, 0.95, 0.90>)
  Flowers(<1.2, -2.0, 0>, <2.1, 1.4, 0>, 60, <0.70, 0.48, 0.86>)
  SteppingStones(<0.20, 0.20, 0>, <1.75, 1.75, 0>, 0.24) SteppingStones(<0.32, 0.08, 0>, <1.85, 1.60, 0>, 0.22)
  SteppingStones(<0.6, 0.9, 0>, <-1.3, 1.6, 0>, 0.18) SteppingStones(<0.9, 0.6, 0>, <1.6, -1.2, 0>, 0.18)
  // the hedge, open where the gate stands
  Foliage(<0.27, 0.52, 0.24>, <0.96, 0.94, 0.88>)
  object { Hedge(4.23) translate <-E + 0.02, E, 0> } object { Hedge(4.23) rotate z*-90 translate <E, 1.71, 0> }
  object { Hedge(4.4) translate <-E + 0.3, -E + 0.34, 0> }
  object { Hedge(4.4) rotate z*-90 translate <-E + 0.34, E - 0.3, 0> }
  Foliage(<0.50, 0.64, 0.24>, <0.98, 0.88, 0.46>)
  Watcher(<-E + 0.36, E - 0.36, 0>) Watcher(<E - 0.36, -E + 0.36, 0>) Watcher(<-E + 0.40, -E + 0.40, 0>)
  // the gate in the front corner: two pale trees that lean together
  union {
    StoneBox(<-0.86, -0.42, 0>, <-0.30, 0.02, 0.22>) StoneBox(<0.30, -0.42, 0>, <0.86, 0.02, 0.22>)
    #for (S, -1, 1, 2)
      Bough(<S*0.56, -0.06, 0>, <S*0.62, -0.06, 0.75>, <S*0.02, -0.06, 1.16>, 0.17, 0.05)
      Bough(<S*0.54, -0.10, 0.5>, <S*0.62, -0.10, 0.9>, <S*0.66, -0.16, 1.1>, 0.10, 0.05)
    #end
    box { <-0.46, -0.30, 0>, <0.46, -0.10, 0.74> texture { Dark } }
    object { LeafDoor(0.52, 0.80) translate <0, -0.02, 0> } object { LeafShield(0.15) translate <0, 0.06, 1.12> }
    texture { PaleBark } rotate z*-45 translate <1.98, 1.98, 0>
  }
  #for (S, -1, 1, 2) Cloud(<1.90 + S*0.48, 1.90 - S*0.48, 1.18>, <0.30, 0.30, 0.24>) #end
  #for (I, 0, 9)
    #for (J, 0, 9)
      #local P = <1.45 + I*0.12, 1.45 + J*0.12, 0>;
      #if (P.x + P.y > 3.9 & abs(P.x - P.y) < 0.92) Paver(<0.11, 0.11, 0.06>, P, 0) #end
    #end
  #end
  prism {
    linear_spline -0.03, 0.015, 4, <E, 1.62>, <E, E>, <1.62, E>, <E, 1.62> matrix <1, 0, 0, 0, 0, 1, 0, 1, 0, 0, 0, 0>
    texture { Pavers[6] }
  }
  // the great tree
  object { GreatTree texture { OldBark } }
  union { Roots(Heart, 0.86, 0.75, -40, 34, 4) Roots(Heart, 0.86, 0.75, 58, 140, 4) texture { OldBark } }
  union {
    Bough(<-0.72, -0.62, 1.95>, <-1.2, 0.1, 2.3>, At(0.17, 0.325, -1.0), 0.26, 0.09)
    Bough(<-0.66, -0.66, 2.2>, <0.1, -1.2, 2.5>, At(0.83, 0.295, -1.4), 0.26, 0.09)
    Bough(<-0.62, -0.70, 2.7>, <-0.9, -0.5, 3.3>, At(0.33, 0.15, -1.6), 0.20, 0.08)
    Bough(<-0.62, -0.70, 2.6>, <-0.2, -0.9, 3.2>, At(0.60, 0.16, -1.6), 0.20, 0.08)
    texture { OldBark }
  }
  Foliage(<0.40, 0.60, 0.20>, <0.99, 0.84, 0.36>)
  Crown(0.46, 0.132, -1.7, 2.50, 0.95, 7) Crown(0.25, 0.185, -1.5, 1.80, 0.64, 6)
  Crown(0.69, 0.190, -1.6, 1.80, 0.62, 6)
  Foliage(<0.30, 0.55, 0.24>, <0.90, 0.82, 0.34>)
  Crown(0.15, 0.325, -1.0, 1.50, 0.56, 6) Crown(0.85, 0.295, -1.3, 1.50, 0.58, 6)
  // its doors, windows and galleries
  DoorInBark(GreatTree, 0.62, 1.02, Heart + z*0.02, 45)
  OnBark(GreatTree, RoundWindow(0.16), 0.3, <-0.55, -0.64, 1.02>, 76)
  OnBark(GreatTree, RoundWindow(0.16), 0.3, <-0.55, -0.64, 1.02>, 12)
  OnBark(GreatTree, RoundWindow(0.15), 0.3, <-0.76, -0.62, 1.85>, 50)
  OnBark(GreatTree, RoundWindow(0.13), 0.3, <-0.76, -0.62, 1.78>, 98)
  OnBark(GreatTree, RoundWindow(0.13), 0.26, <-0.64, -0.72, 2.45>, 40)
  object { Deck(0.98, 0.24) translate <-0.62, -0.62, 1.34> } object { Deck(0.74, 0.20) translate <-0.68, -0.66, 2.12> }
  object { LeafBanner(0.40, 0.86) ToViewer(<0.10, 0.10, 1.30>) }
  // hanging rooms, bridges, lights
  object { Pod(0.32, Teal) translate At(0.245, 0.475, -0.6) }
  object { Pod(0.32, Amber) translate At(0.745, 0.46, -0.7) }
  #local P = At(0.245, 0.475, -0.6); #local Q = At(0.745, 0.46, -0.7);
  cylinder { P + z*0.7, P + z*1.22, 0.02 texture { Straw } } cylinder { Q + z*0.7, Q + z*1.34, 0.02 texture { Straw } }
  HangingBridge(P + <0.25, -0.25, 0.02>, <-1.2, 0.12, 1.34>, 0.10)
  HangingBridge(Q + <-0.25, 0.25, 0.02>, <0.16, -1.15, 1.34>, 0.10)
  #declare Lights = array[6] {
    <0.315, 0.348>, <0.370, 0.370>, <0.630, 0.340>, <0.685, 0.303>, <0.300, 0.232>, <0.690, 0.236>
  };
  #for (I, 0, 5) object { Drop(At(Lights[I].x, Lights[I].y, -0.5), 0.22 + 0.14*mod(I, 2), 0.075, Candle) } #end
  // houses at its foot
  Cottage(<-1.72, 0.55, 0.02>, 0.31, Fern) Cottage(<-1.05, 1.45, 0.02>, 0.33, Amber)
  Cottage(<0.55, -1.72, 0.02>, 0.33, Fern)
  Cottage(<1.52, -0.90, 0.02>, 0.33, Teal) Cottage(<0.05, 1.60, 0.02>, 0.27, Teal)
  Cottage(<1.62, 0.22, 0.02>, 0.28, Amber)
  union {
    torus { 0.26, 0.06 rotate x*90 translate z*0.05 texture { Pavers[1] } }
    cylinder { 0, z*0.06, 0.26 Plain(<0.34, 0.66, 0.74>) }
    SlimArch(0.62, 0.62, 0.025) translate <0.95, 1.15, 0.02>
  }
}
