// make: size=512x500
// A street of doors, one above the other: whoever comes from home finds one that fits, and a place at the table.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// A round door of a dwelling in the rock
#macro RoundDoor(R, C)
  union {
    cylinder { y*-0.05, y*0.03, R Cloth(C) }
    #for (I, -1, 1, 2)
      box { <-R*0.95, 0.02, I*R*0.42 - 0.02>, <R*0.6, 0.045, I*R*0.42 + 0.02> texture { BronzePlate } }
    #end
    sphere { <R*0.55, 0.05, 0>, 0.022 texture { Gold } }
    #for (I, 0, 9) union { Hewn(<R*0.98, -0.08, -R*0.30>, <R*1.36, 0.09, R*0.30>) rotate y*I*36 } #end
    translate z*R*1.2
  }
#end
#macro Mug(S)
  union {
    cylinder { 0, z*0.9, 0.36 texture { Pick(Planks) } }
    sphere { 0, 0.38 scale <1, 1, 0.5> translate z*0.95 Plain(<0.98, 0.95, 0.86>) }
    #for (I, 0, 1) cylinder { z*(0.12 + I*0.55), z*(0.22 + I*0.55), 0.38 texture { BronzePlate } } #end
    torus { 0.24, 0.06 rotate x*90 rotate x*90 translate <0.40, 0, 0.45> texture { Iron } } scale S
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 30)
  #local Guests = array[4] { <0.16, 0.34, 0.74>, <0.22, 0.58, 0.30>, <0.85, 0.50, 0.16>, <0.72, 0.18, 0.15> };
  #declare PillarWide = 0.15; #local Top = TopHeight(-0.95, -0.95) - 0.05;
  Cliffs(0.98, 0.70, 0.10, -1.6, 0.03, 0.68, 0)
  Cliffs(0.72, 0.30, -0.42, -1.8, 0.68, 1.33, 0)
  Cliffs(0.30, 0.0, -0.95, -1.9, 1.33, Top, 0)
  #for (I, 0, 2)
    object { RoundDoor(0.20, Guests[I]) OnFront(0.10, -0.92 + I*0.72, 0.03) }
    #if (I < 2) object { Light(0.14, 0.16) OnFront(0.10, -0.56 + I*0.72, 0.28) } #end
    object { RoundDoor(0.18, Guests[mod(I + 3, 4)]) OnFront(-0.42, -0.92 + I*0.62, 0.71) }
    #if (I < 2) object { Light(0.12, 0.15) OnFront(-0.42, -0.61 + I*0.62, 0.93) } #end
  #end
  object { RoundDoor(0.17, Guests[2]) OnFront(-0.95, -0.58, 1.37) }
  object { Light(0.13, 0.16) OnFront(-0.95, -0.14, 1.48) }
  object { Light(0.13, 0.16) OnFront(-0.95, 0.24, 1.48) }
  #for (I, 0, 3)
    object {
      ClanBanner(0.95, Guests[I]) rotate z*-45
      translate (I < 2 ? <-1.16 + I*0.30, 1.14, 0.03> : <1.14, -0.72 + (I - 2)*0.36, 0.03>)
    }
  #end
  // the table
  union {
    #for (I, 0, 2) Bar(<-0.66, -0.13 + I*0.13, 0.27>, <0.66, -0.13 + I*0.13, 0.27>, 0.12, 0.05, Planks) #end
    #for (S, -1, 1, 2)
      Beam(<S*0.52, -0.12, 0>, <S*0.52, -0.12, 0.26>, 0.06, 0.06)
      Beam(<S*0.52, 0.12, 0>, <S*0.52, 0.12, 0.26>, 0.06, 0.06)
      Bar(<-0.6, S*0.32, 0.15>, <0.6, S*0.32, 0.15>, 0.12, 0.05, Timbers)
    #end
    #for (I, 0, 4) object { Mug(0.15) rotate z*I*70 translate <-0.5 + I*0.25, 0.08*(mod(I, 2)*2 - 1), 0.29> } #end
    scale 0.9 rotate z*-45 translate <0.90, 0.90, 0.03>
  }
  object { Cask(0.20, 0.42) rotate z*-45 translate <0.08, 1.22, 0.23> }
}
