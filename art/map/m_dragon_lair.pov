// make: size=512x512
#include "kit.inc"
MapFrame(2.0)
#declare Dark2 = PaverFamily(<0.42, 0.37, 0.37>, 1.1);
#declare Ember = texture {
  pigment {
    gradient z color_map { [0 srgb <1.0, 0.62, 0.16>] [0.5 srgb <0.62, 0.18, 0.06>] [1 srgb <0.10, 0.05, 0.05>] }
    scale 1.5
  }
  finish { emission 0.45 diffuse 0.3 }
}
#declare Barren = texture {
  pigment { granite color_map { [0 srgb <0.30, 0.24, 0.20>] [1 srgb <0.50, 0.40, 0.31>] } scale 0.9 }
  normal { granite 0.2 scale 0.4 } finish { diffuse 0.9 }
}
#macro Coin(P) cylinder { 0, z*0.022, 0.055 texture { Gold } rotate <Roll(-35, 35), Roll(-35, 35), 0> translate P } #end
union {
  Patch(2.0, Barren)
  // a horned rock around the mouth of a cave that looks at the viewer
  union {
    #for (I, 0, 12)
      #local A = -18 + I*18;
      #if (abs(A - 90) > 34)
        Boulder(<0.98, 0.95, 1.5>*Roll(0.85, 1.15), vrotate(<1.12, 0, 0.42>, z*(A + 0)), Dark2)
      #end
    #end
    #for (I, 0, 8)
      #local A = I*22.5;
      Boulder(<0.86, 0.8, 0.8>*Roll(0.9, 1.1), <cos(radians(A))*0.92, 0.42, 0.36 + sin(radians(A))*1.12>, Dark2)
    #end
    #for (I, 0, 6)
      Boulder(<1.2, 1.1, 1.2>*Roll(0.85, 1.1), <-0.95 + I*0.32, -0.35 + Roll(-0.15, 0.1), 1.25 + 0.42*sin(pi*I/6)>,
          Dark2)
    #end
    #for (I, 0, 8)
      Boulder(<1.2, 1.1, 1.3>, <-1.1 + mod(I, 3)*1.1, -0.65 - floor(I/3)*0.3, 0.6 + Roll(0, 0.5)>, Dark2)
    #end
    sphere { 0, 1 scale <0.66, 0.30, 1.0> translate <0, 0.42, 0.30> texture { Ember } }
    // horns of stone
    #for (S, -1, 1, 2)
      #for (I, 0, 2)
        cone {
          <S*(0.55 + I*0.42), 0.18 - I*0.14, 1.55 - I*0.42>, 0.19 - I*0.03, <S*(0.72 + I*0.62), 0.32, 2.45 - I*0.58>,
              0.01
          texture { Dark2[I + 1] }
        }
      #end
    #end
    // teeth over the entrance
    #for (I, 0, 6)
      cone {
        <-0.48 + I*0.16, 0.74, 1.24 - abs(I - 3)*0.07>, 0.07,
            <-0.48 + I*0.16, 0.78, 0.92 - abs(I - 3)*0.06 + mod(I, 2)*0.08>, 0.005
        texture { Dark2[1] }
      }
    #end
    rotate z*-45 translate <-0.35, -0.35, 0> }
  // the hoard pours out
  union {
    sphere {
      0, 1 scale <0.72, 0.62, 0.30>
      texture {
        pigment { srgb <0.88, 0.62, 0.20> } normal { bumps 1.2 scale 0.05 }
        finish { diffuse 0.8 specular 0.6 roughness 0.05 }
      }
    }
    #for (I, 0, 420)
      #local A = Roll(0, 2*pi); #local R = sqrt(rand(Dice));
      #local P = <cos(A)*R*0.80, sin(A)*R*0.70, 0.30*sqrt(max(0, 1 - R*R*0.92))>; Coin(P)
    #end
    #for (I, 0, 9)
      #local A = radians(I*40);
      object {
        Crystal(0.17, (mod(I, 3) = 0 ? <0.9, 0.18, 0.2> : (mod(I, 3) = 1 ? <0.25, 0.55, 0.95> : <0.25, 0.8, 0.4>)))
        rotate <40, I*30, 0> translate <cos(A)*0.42, sin(A)*0.38, 0.24>
      }
    #end
    // goblet, crown, sword
    object { Sword(0.85) scale <1.3, 1.6, 1> rotate y*160 rotate z*30 translate <0.12, -0.05, 1.0> }
    torus { 0.13, 0.035 rotate x*90 rotate y*20 translate <-0.30, 0.22, 0.32> texture { Gold } }
    #for (I, 0, 5)
      cone {
        vrotate(<0.13, 0, 0>, z*I*60), 0.03, vrotate(<0.15, 0, 0.13>, z*I*60), 0.005 texture { Gold } rotate y*20
        translate <-0.30, 0.22, 0.33>
      }
    #end
    translate <0.72, 0.72, 0.02> }
  object { Skull(0.3) rotate z*20 translate <1.52, -0.18, 0.04> }
  object { Skull(0.24) rotate z*80 translate <-0.22, 1.50, 0.04> }
  #for (I, 0, 4) Limb(<-0.50 + I*0.10, 1.30, 0.08>, 0.03, <-0.30 + I*0.10, 1.12, 0.10>, 0.03) #end
  object { Shield(0.22, RaceColour) rotate x*-60 rotate z*-30 translate <1.45, 0.32, 0.14> }
  texture { pigment { srgb <0.90, 0.86, 0.74> } finish { diffuse 0.9 } }
}
