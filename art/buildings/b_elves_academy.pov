// make: size=512x560
// The library: shelves wind around a living trunk
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Foot = <-0.42, -0.42, 0>; #declare Top = At(0.47, 0.25, -1.0);
#declare Path = array[4] { Foot, <-0.40, -0.44, 0.6>, <-0.44, -0.40, 1.3>, Top };
#declare Widths = array[4] { 0.50, 0.42, 0.36, 0.26 };
#declare Elder = Grow(Path, Widths, 7, 0.20)
#declare Spines = array[7] {
  <0.72, 0.22, 0.18>, <0.18, 0.40, 0.62>, <0.88, 0.68, 0.26>, <0.24, 0.54, 0.34>, <0.50, 0.28, 0.56>,
  <0.92, 0.88, 0.76>, <0.20, 0.52, 0.56>
};
// A ring of shelves full of books, seen from the angle From to To
#macro Shelf(R, High, From, To)
  union {
    #for (K, 0, 1)
      difference {
        cylinder { z*(K*High - 0.025), z*(K*High + 0.025), R + 0.05 } cylinder { z*-1, z*2, R - 0.22 }
        texture { Pick(Planks) }
      }
    #end
    cylinder { 0, z*High, R - 0.16 texture { DarkBent } }
    #local A = From;
    #while (A < To)
      #local Wide = Roll(0.045, 0.085); #local Tall = High*Roll(0.66, 0.90); #local B = Wide/R*57.3;
      #if (rand(Dice) > 0.07)
        object {
          Block(<R - 0.16, -Wide/2 + 0.003, 0.02>, <R - Roll(0.0, 0.03), Wide/2 - 0.003, Tall>, 0.010, 0.002)
          Plain(Spines[floor(rand(Dice)*6.99)]*Roll(0.88, 1.08)) rotate z*(A + B/2)
        }
        box {
          <R - 0.10, -Wide/2 + 0.001, Tall*0.70>, <R + 0.002, Wide/2 - 0.001, Tall*0.76> texture { Gold }
          rotate z*(A + B/2)
        }
      #end
      #local A = A + B;
    #end
    #for (I, 0, 8)
      Limb(vrotate(<R + 0.03, 0, 0>, z*(From + (To - From)*I/8)), 0.026,
          vrotate(<R + 0.03, 0, High>, z*(From + (To - From)*I/8)), 0.026)
    #end
    texture { Bent }
  }
#end
union {
  Meadow(40) Flags(<-1.24, 0.80, 0.03>, <1.24, 1.24, 0.03>, 0.2) Flags(<0.80, -1.2, 0.03>, <1.24, 0.80, 0.03>, 0.2)
  object { Elder texture { OldBark } }
  union { Roots(Foot, 0.52, 0.45, -50, 24, 4) Roots(Foot, 0.52, 0.45, 66, 140, 4) texture { OldBark } }
  object { Shelf(0.70, 0.34, -60, 150) translate <-0.42, -0.42, 0.80> }
  object { Shelf(0.58, 0.32, -60, 150) translate <-0.42, -0.42, 1.30> }
  object { Deck(0.92, 0.16) translate <-0.42, -0.42, 0.76> }
  // steps up to the gallery
  #for (I, 0, 7)
    object {
      Block(<-0.17, -0.07, 0>, <0.17, 0.07, 0.05>, 0.012, 0.003) texture { Pick(Planks) } rotate z*-(14 + I*3)
      translate <-0.92 + I*0.035, 0.86 - I*0.095, 0.08 + I*0.088>
    }
  #end
  object { Limb(<-0.74, 0.90, 0.05>, 0.03, <-0.52, 0.16, 0.72>, 0.03) texture { Bent } }
  union {
    Bough(<-0.46, -0.38, 1.55>, <-0.8, 0.0, 1.9>, At(0.22, 0.30, -0.9), 0.15, 0.05)
    Bough(<-0.40, -0.44, 1.55>, <0.1, -0.8, 1.9>, At(0.74, 0.30, -0.9), 0.15, 0.05)
    texture { OldBark }
  }
  Foliage(<0.20, 0.52, 0.50>, <0.62, 0.88, 0.74>)
  Crown(0.47, 0.158, -1.1, 1.95, 0.66, 7) Crown(0.20, 0.285, -0.9, 0.95, 0.36, 5)
  Crown(0.77, 0.275, -0.9, 1.00, 0.38, 5)
  DoorInBark(Elder, 0.38, 0.62, Foot + z*0.03, 46)
  // a great book on its stand of roots
  union {
    #for (S, -1, 1, 2)
      #for (I, 0, 5)
        object {
          Block(<0, -0.02, -0.19>, <0.34 - I*0.012, 0.004 + I*0.012, 0.19>, 0.008, 0) Plain(<0.97, 0.94, 0.83>)
          rotate z*(9 + I*1.4) scale <S, 1, 1>
        }
      #end
      object {
        Block(<-0.01, -0.035, -0.21>, <0.37, -0.015, 0.21>, 0.008, 0) Plain(RaceColour) rotate z*9 scale <S, 1, 1>
      }
      #for (I, 0, 4)
        box {
          <0.06, 0.075, -0.13 + I*0.06>, <0.28, 0.085, -0.115 + I*0.06> Plain(<0.42, 0.34, 0.28>) rotate z*8
          scale <S, 1, 1>
        }
      #end
    #end
    rotate x*52 scale 1.15 ToViewer(<0.70, 0.70, 0.50>)
  }
  union {
    #for (I, 0, 4) Limb(vrotate(<0.20, 0, 0>, z*I*72), 0.045, vrotate(<0.05, 0, 0.26>, z*(I*72 + 40)), 0.04) #end
    Limb(z*0.24, 0.06, z*0.42, 0.07) texture { Bent } translate <0.66, 0.66, 0.03>
  }
  // scrolls, a pile of books, lamps to read by
  #for (I, 0, 4)
    object {
      Block(<-0.14, -0.10, 0>, <0.14, 0.10, 0.065>, 0.012, 0.002) Plain(Spines[I]) rotate z*Roll(-20, 20)
      translate <1.02, 0.14, 0.05 + I*0.066>
    }
  #end
  #for (I, 0, 3)
    cylinder {
      <-0.13, 0, 0>, <0.13, 0, 0>, 0.042 Plain(<0.95, 0.88, 0.70>) rotate z*Roll(10, 50)
      translate <0.02 + 0.09*mod(I, 3), 1.02, 0.10 + 0.075*(I > 2)>
    }
  #end
  object { Drop(At(0.20, 0.36, -0.4), 0.20, 0.06, Moonlight) }
  object { Drop(At(0.80, 0.36, -0.4), 0.24, 0.06, Moonlight) }
  object { Drop(At(0.28, 0.35, -0.4), 0.10, 0.05, Candle) }
  object { Standard(0.9) ToViewer(<1.06, -0.62, 0.03>) }
  Flowers(<-1.2, -0.6, 0.03>, <-0.9, 0.7, 0.03>, 14, <0.70, 0.52, 0.88>)
}
