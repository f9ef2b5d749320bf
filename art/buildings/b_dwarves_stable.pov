// make: size=512x512
// Stalls in the rock for rams that carry riders, under the greatest ram of all.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()

// The head of a ram in stone, 1 high: a dark face under white wool, with horns of bronze
#macro RamHead(S)
  union {
    #local Face = Cloudy(<0.42, 0.34, 0.31>, 0.1)
    object { Block(<-0.21, -0.1, 0.30>, <0.21, 0.26, 0.86>, 0.05, 0.01) texture { Face } }
    object { Block(<-0.15, -0.1, 0.0>, <0.15, 0.38, 0.46>, 0.06, 0.01) texture { Face } }
    object { Block(<-0.12, 0.1, 0.0>, <0.12, 0.405, 0.16>, 0.04, 0.01) Plain(<0.62, 0.50, 0.45>) }
    #for (I, 0, 8)
      sphere {
        <(mod(I, 3) - 1)*0.15, 0.16 - 0.04*floor(I/3), 0.84 + 0.09*floor(I/3)>, 0.135
        texture { pigment { srgb <0.93, 0.90, 0.82> } normal { bumps 0.6 scale 0.05 } finish { diffuse 0.9 } }
      }
    #end
    #for (Sd, -1, 1, 2)
      sphere { 0, 0.062 scale <1, 0.6, 1.1> translate <Sd*0.125, 0.265, 0.62> Plain(<0.98, 0.90, 0.66>) }
      sphere { <Sd*0.120, 0.305, 0.61>, 0.026 texture { Dark } }
      sphere { <Sd*0.05, 0.405, 0.10>, 0.022 texture { Dark } }
      #for (I, 0, 19)
        #local A = radians(122 - I*24); #local B = radians(122 - (I + 1)*24); #local Q = 0.33 - I*0.0135;
        union {
          Limb(<Sd*(0.46 + cos(A)*Q), 0.04 + I*0.014, 0.66 + sin(A)*Q>, 0.140 - I*0.006,
              <Sd*(0.46 + cos(B)*(Q - 0.0135)), 0.054 + I*0.014, 0.66 + sin(B)*(Q - 0.0135)>, 0.134 - I*0.006)
          #if (mod(I, 2)) texture { BronzePlate } #else Plain(<0.62, 0.38, 0.18>) #end
        }
      #end
    #end
    scale S
  }
#end
#macro Fleece(S)
  object {
    Block(<-0.7, -0.45, 0>, <0.7, 0.45, 0.8>, 0.16, 0.06)
    texture {
      pigment { bozo color_map { [0 srgb <0.84, 0.80, 0.72>] [1 srgb <0.97, 0.95, 0.88>] } scale 0.08 }
      normal { bumps 1.0 scale 0.07 } finish { diffuse 0.9 }
    }
    scale S
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 44)
  #local Top = TopHeight(-0.8, -0.8) - 0.05;
  Cliffs(0.86, 0.86, -0.16, -1.6, 0.03, 0.88, 0)
  Cliffs(0.10, 0.10, -0.85, -1.7, 0.88, Top, 0)
  #for (S, -1, 1)
    union {
      box { <-0.23, -0.1, 0>, <0.23, 0.03, 0.56> texture { Dark } } Hewn(<-0.33, -0.1, 0.56>, <0.33, 0.12, 0.68>)
      #for (K, -1, 1, 2) Hewn(<K*0.23, -0.1, 0>, <K*0.33, 0.09, 0.57>) #end
      #for (K, 0, 1) Bar(<-0.24, 0.05, 0.12 + K*0.13>, <0.24, 0.05, 0.12 + K*0.13>, 0.04, 0.07, Planks) #end
      OnFront(-0.16, S*0.78, 0.03)
    }
  #end
  object { Ram() scale 0.5 rotate z*45 translate <-0.26, -0.26, 0.06> }
  object { RamHead(1.12) OnFront(-0.85, 0, 0.80) }
  Fence(<-1.18, 0.98, 0.03>, <-1.18, 1.22, 0.03>, 0.27) Fence(<-1.18, 1.22, 0.03>, <0.70, 1.22, 0.03>, 0.27)
  object { Ram() scale 0.62 rotate z*14 translate <-0.70, 1.0, 0.03> }
  object { Ram() scale 0.55 rotate z*70 translate <0.12, 0.88, 0.03> }
  Tufts(<-1.1, 0.92, 0.03>, <0.5, 1.15, 0.03>, 26, 0.08)
  object { Fleece(0.26) translate <1.02, 0.10, 0.03> } object { Fleece(0.26) rotate z*80 translate <1.08, 0.48, 0.03> }
  object { Fleece(0.24) rotate z*20 translate <1.04, 0.26, 0.23> } object { Barrel(0.24) translate <1.14, -0.30, 0.03> }
  object { Block(<0.80, 0.92, 0.03>, <1.2, 1.12, 0.19>, 0.02, 0.01) texture { Pick(Planks) } }
  box { <0.84, 0.96, 0.18>, <1.16, 1.08, 0.194> Plain(<0.32, 0.52, 0.66>) }
}
