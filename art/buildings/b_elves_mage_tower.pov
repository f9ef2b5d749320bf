// make: size=512x768
// The moon tower: three pale stems twine up and hold a moon of silver
#declare Race = "elves";
#include "kit.inc"
#include "_elves.inc"
BuildingFrame()
#declare Axis = <-0.30, -0.30, 0>; #declare MoonAt = At(0.5, 0.205, -0.60);
#declare Silver = texture {
  pigment { srgb <0.90, 0.94, 1.0> } finish { emission 0.28 diffuse 0.7 specular 0.6 roughness 0.03 }
}
// A stem that winds around the axis, starting at the angle A
#macro Twine(A, R0, R1)
  #local Way = array[7]; #local Thick = array[7];
  #for (I, 0, 6)
    #local Way[I] = Axis + vrotate(<(I = 0 ? 0.50 : 0.24 + 0.03*mod(I, 2)), 0, I*0.46>, z*(A + I*62));
    #local Thick[I] = R0 + (R1 - R0)*I/6;
  #end
  Grow(Way, Thick, 5, 0.12)
#end
union {
  Meadow(50)
  union {
    Twine(20, 0.25, 0.10) Twine(140, 0.25, 0.10) Twine(260, 0.25, 0.10) Roots(Axis, 0.50, 0.45, -40, 20, 3)
    Roots(Axis, 0.50, 0.45, 75, 140, 3) texture { PaleBark }
  }
  cylinder { Axis, Axis + z*2.2, 0.20 texture { DarkBent } }
  object { LeafDoor(0.36, 0.66) ToViewer(Axis + <0.36, 0.36, 0.03>) }
  // a room halfway, crowns of silver leaves around it
  object { Pod(0.44, <0.42, 0.46, 0.78>) translate Axis + z*1.22 } object { Deck(0.66, 0.18) translate Axis + z*1.22 }
  Foliage(<0.46, 0.60, 0.66>, <0.86, 0.82, 0.98>)
  union {
    Bough(Axis + z*2.3, Axis + <-0.3, 0.4, 2.4>, At(0.24, 0.36, -0.6), 0.11, 0.04)
    Bough(Axis + z*2.3, Axis + <0.4, -0.3, 2.4>, At(0.78, 0.39, -0.6), 0.11, 0.04)
    // the boughs that hold the moon
    Bough(Axis + z*2.55, Axis + <-0.40, 0.40, 2.65>, MoonAt + <-0.42, 0.42, -0.14>, 0.12, 0.04)
    Bough(Axis + z*2.55, Axis + <0.40, -0.40, 2.65>, MoonAt + <0.42, -0.42, -0.14>, 0.12, 0.04)
    texture { PaleBark }
  }
  Crown(0.23, 0.345, -0.6, 0.98, 0.40, 5) Crown(0.79, 0.375, -0.6, 0.86, 0.36, 5)
  Crown(0.50, 0.385, -0.9, 0.90, 0.30, 4)
  // the moon, and the star in its arms
  union {
    difference {
      sphere { 0, 0.66 scale <1, 0.20, 1> } cylinder { <0, -1, 0.26>, <0, 1, 0.26>, 0.53 }
      texture { Silver }
    }
    sphere { z*0.20, 0.20 texture { pigment { srgb <0.72, 0.84, 1.0> } finish { emission 0.6 diffuse 0.4 } } }
    cylinder { z*0.38, z*0.62, 0.018 texture { Gold } }
    #for (I, 0, 3) cone { z*0.20, 0.09, <sin(I*pi/2), 0, cos(I*pi/2)>*0.40 + z*0.20, 0.004 texture { Gold } } #end
    ToViewer(MoonAt)
  }
  #local Tip = At(0.5, 0.0645, -0.60); cylinder { MoonAt + z*0.35, Tip, 0.022 texture { Gold } }
  sphere { Tip, 0.065 texture { Gold } } cone { Tip, 0.05, Tip + z*0.10, 0.003 texture { Gold } }
  // lights, moonflowers, a pool that mirrors the moon
  object { Drop(At(0.17, 0.40, -0.5), 0.3, 0.065, Moonlight) }
  object { Drop(At(0.29, 0.40, -0.5), 0.16, 0.055, Moonlight) }
  object { Drop(At(0.74, 0.42, -0.5), 0.2, 0.055, Moonlight) }
  object { Drop(At(0.85, 0.42, -0.5), 0.34, 0.065, Moonlight) }
  union {
    cylinder {
      0, z*0.02, 0.36
      texture { pigment { srgb <0.40, 0.62, 0.86> } finish { diffuse 0.8 specular 0.6 roughness 0.02 } }
    }
    difference {
      cylinder { 0, z*0.026, 0.24 } cylinder { <0.10, -0.10, -1>, <0.10, -0.10, 1>, 0.22 } texture { Silver }
    }
    #for (I, 0, 15) Boulder(<0.15, 0.15, 0.11>, vrotate(<0.38, 0, 0.02>, z*I*24), Pavers) #end
    translate <0.72, 0.62, 0.03>
  }
  #for (I, 0, 22)
    #local A = I*2.4; #local P = Axis + <cos(A), sin(A), 0>*Roll(0.85, 1.15) + z*0.03;
    #if (abs(P.x) < 1.2 & abs(P.y) < 1.2)
      Limb(P, 0.008, P + z*0.16, 0.006) sphere { P + z*0.17, 0.045 texture { Moonlight } }
    #end
  #end
  object { Crystal(0.34, <0.62, 0.72, 1.0>) translate <-0.92, 0.85, 0> }
  object { Crystal(0.24, <0.62, 0.72, 1.0>) rotate x*12 translate <-0.76, 0.98, 0> }
  texture { GrassGreen[1] }
}
