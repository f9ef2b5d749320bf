// make: size=512x496
// Mushrooms grow wherever a dwarf leaves a damp step: the greatest of them need a ladder.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

#declare Flesh = <0.95, 0.88, 0.74>;
#macro Mushroom(High, R, C)
  union {
    lathe {
      cubic_spline 6, <R*0.46, -0.1>, <R*0.42, 0>, <R*0.27, High*0.35>, <R*0.23, High*0.75>, <R*0.30, High*1.02>,
          <R*0.5, High*1.2>
      rotate x*90 Cloudy(Flesh, 0.1)
    }
    cone { z*High*0.62, R*0.40, z*High*0.74, R*0.20 Plain(Flesh*0.94) }
    cone { z*(High - R*0.08), R*0.20, z*(High + R*0.03), R*0.95 Plain(<0.80, 0.62, 0.44>) }
    intersection {
      sphere { 0, 1 scale <R, R, R*0.78> } plane { -z, 0 }
      texture {
        pigment { bozo turbulence 0.5 color_map { [0.2 srgb C*0.84] [0.6 srgb C] [0.9 srgb C*1.14] } scale 0.25 }
        finish { diffuse 0.88 specular 0.16 roughness 0.05 }
      }
      translate z*High
    }
    torus { R*0.945, R*0.065 rotate x*90 translate z*High Plain(C*0.92) }
    #for (I, 0, 12)
      #local A = radians(I*137.5 + 20); #local T = radians(78*sqrt((I + 0.4)/13));
      #local N = <sin(T)*cos(A), sin(T)*sin(A), cos(T)>;
      sphere {
        0, R*(0.15 - 0.05*mod(I, 3)/2) scale <1, 1, 0.30> Reorient_Cap(N) translate N*<R, R, R*0.78>*0.995 + z*High
        Plain(<0.99, 0.95, 0.84>)
      }
    #end
  }
#end
#macro Reorient_Cap(N) rotate y*degrees(acos(N.z)) rotate z*degrees(atan2(N.y, N.x)) #end

union {
  Plot(1.38, Earth) Rim(1.38, 36)
  #declare Raw = 1; #declare PillarWide = 0;
  Cliffs(0.80, 0.80, -0.20, -1.7, 0.03, 0.72, 0)
  object { Portal(0.36, 0.44) OnFront(-0.20, -0.1, 0.03) }
  #local P = <-0.62, -0.72, 0.74>; #local R = 0.70;
  object { Mushroom(TopHeight(P.x, P.y) - P.z - R*0.945, R, <0.80, 0.26, 0.13>) translate P }
  object { Mushroom(0.52, 0.46, <0.88, 0.50, 0.16>) translate <-1.0, 0.30, 0.74> }
  object { Mushroom(0.30, 0.30, <0.80, 0.26, 0.13>) translate <-0.55, 0.16, 0.74> }
  object { Mushroom(0.40, 0.40, <0.88, 0.50, 0.16>) translate <0.52, -0.62, 0.74> }
  object { Mushroom(0.20, 0.20, <0.80, 0.26, 0.13>) translate <0.10, -0.48, 0.74> }
  StackAt(0.68, 0.22, -1.1, 0.7, 0.24)
  object { Mushroom(0.42, 0.34, <0.80, 0.26, 0.13>) translate <-0.98, 1.05, 0.03> }
  // beds
  #for (K, 0, 2)
    #local Row = 0.62 + K*0.27;
    object { Block(<-0.42, Row - 0.09, 0.02>, <1.18, Row + 0.09, 0.10>, 0.03, 0.01) Plain(<0.34, 0.23, 0.15>) }
    #for (I, 0, 8)
      object {
        Mushroom(Roll(0.08, 0.12), Roll(0.07, 0.095), (mod(I + K, 2) ? <0.88, 0.50, 0.16> : <0.80, 0.26, 0.13>))
        translate <-0.34 + I*0.18, Row + Roll(-0.02, 0.02), 0.09>
      }
    #end
  #end
  object { Basket(0.26, <0.84, 0.36, 0.18>) translate <0.98, 0.30, 0.03> }
  object { Basket(0.22, <0.92, 0.62, 0.30>) translate <1.14, 0.02, 0.03> }
  object { Barrel(0.26) translate <1.08, -0.35, 0.03> }
}
