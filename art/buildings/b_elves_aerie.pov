// make: size=512x704
// Owls in a hollow tree
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Heart = <-0.40, -0.40, 0>; #declare Top = <-0.30, -0.48, 2.95>;
#declare Path = array[5] { Heart, <-0.44, -0.36, 0.8>, <-0.36, -0.44, 1.6>, <-0.42, -0.40, 2.3>, Top };
#declare Widths = array[5] { 0.74, 0.62, 0.66, 0.58, 0.50 };
#declare Hollow = Grow(Path, Widths, 9, 0.26)
#declare Shoot = At(0.70, 0.17, -0.9);
#declare ShootPath = array[3] { <-0.12, -0.66, 2.55>, <0.05, -0.90, 3.0>, Shoot };
#declare ShootWidths = array[3] { 0.22, 0.15, 0.07 };
#declare Tawny = <0.62, 0.44, 0.27>; #declare Grey = <0.66, 0.62, 0.58>;
// A hole in the bark, its middle at the origin
#macro Hole(R)
  union {
    sphere { 0, R scale <0.86, 0.18, 1.05> texture { Dark } }
    torus { R, R*0.19 scale <0.92, 1, 1.12> texture { Bent } }
    torus { R*1.14, R*0.12 scale <0.94, 1, 1.12> texture { DarkBent } }
  }
#end
union {
  Meadow(60)
  object { Hollow texture { OldBark } }
  union { Roots(Heart, 0.72, 0.5, -50, 32, 4) Roots(Heart, 0.72, 0.5, 62, 140, 4) texture { OldBark } }
  // the broken top
  #for (I, 0, 11)
    cone {
      Top + vrotate(<0.38, 0, -0.25>, z*I*30), 0.13, Top +
          vrotate(<0.46, 0, Roll(0.05, 0.38)>, z*(I*30 + Roll(-8, 8))), 0.015
      texture { Bent }
    }
  #end
  cylinder { Top - z*0.2, Top - z*0.02, 0.40 texture { Dark } }
  union {
    Grow(ShootPath, ShootWidths, 5, 0)
    Bough(<-0.60, -0.25, 2.05>, <-1.0, 0.2, 2.1>, At(0.13, 0.35, -0.4), 0.17, 0.05)
    Bough(<-0.20, -0.60, 1.45>, <0.3, -0.8, 1.5>, At(0.82, 0.46, -0.2), 0.13, 0.05)
    texture { OldBark }
  }
  Foliage(<0.58, 0.50, 0.16>, <0.95, 0.66, 0.24>)
  Crown(0.70, 0.121, -0.9, 1.45, 0.58, 6) Crown(0.13, 0.335, -0.4, 0.70, 0.30, 4)
  OnBark(Hollow, Hole(0.42), 0.5, <-0.38, -0.42, 1.72>, 48) OnBark(Hollow, Hole(0.20), 0.3, <-0.40, -0.42, 2.52>, 76)
  OnBark(Hollow, Hole(0.19), 0.3, <-0.40, -0.42, 2.40>, 14)
  DoorInBark(Hollow, 0.42, 0.70, Heart + z*0.03, 47)
  // the owls: one fills the hollow, others look out, sit and wait
  object { Owl(0.88, Tawny) rotate z*46 translate <0.02, -0.04, 1.33> }
  object { Owl(0.42, Grey) rotate z*74 translate <-0.28, 0.10, 2.36> }
  object { Owl(0.40, Tawny) rotate z*16 translate <0.12, -0.30, 2.24> }
  object { Owl(0.52, <0.93, 0.90, 0.84>) rotate z*40 translate At(0.245, 0.405, -0.2) - z*0.03 }
  object { Owl(0.46, Grey) rotate z*50 translate At(0.735, 0.452, -0.1) }
  object { Owl(0.50, <0.93, 0.90, 0.84>) rotate z*30 translate <0.86, 0.50, 0.30> }
  object {
    Block(<-0.18, -0.14, 0>, <0.18, 0.14, 0.27>, 0.04, 0.01) texture { Pick(Timbers) } translate <0.86, 0.50, 0.03>
  }
  // a nest of twigs with eggs
  union {
    #for (I, 0, 40)
      Limb(vrotate(<0.24, 0, Roll(0, 0.1)>, z*I*9), 0.014, vrotate(<0.25, 0, Roll(0, 0.12)>, z*(I*9 + Roll(24, 60))),
          0.012)
    #end
    #for (I, 0, 2)
      sphere { 0, 0.085 scale <1, 1, 1.25> translate vrotate(<0.09, 0, 0.10>, z*I*120) Plain(<0.96, 0.93, 0.84>) }
    #end
    texture { Bent } translate <-0.62, 0.92, 0.06>
  }
  object { Drop(At(0.17, 0.40, -0.2), 0.2, 0.06, Candle) } object { Drop(At(0.85, 0.47, -0.1), 0.16, 0.06, Candle) }
  SteppingStones(<0.15, 0.15, 0>, <1.1, 1.1, 0>, 0.17) object { Standard(0.95) ToViewer(<-0.15, 0.95, 0.03>) }
}
