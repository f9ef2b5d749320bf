// make: size=512x512
#include "kit.inc"
#include "_mountain.inc"
MapFrame(2.0)
#declare Ember = texture {
  pigment {
    gradient z color_map { [0 srgb <0.95, 0.42, 0.10>] [0.30 srgb <0.42, 0.11, 0.05>] [0.70 srgb <0.06, 0.03, 0.03>] }
    scale 1.5
  }
  finish { emission 0.5 diffuse 0.15 }
}
#declare Barren = texture {
  pigment { granite color_map { [0 srgb <0.30, 0.24, 0.20>] [1 srgb <0.50, 0.40, 0.31>] } scale 0.9 }
  normal { granite 0.2 scale 0.4 } finish { diffuse 0.9 }
}
#declare OldHorn = Cloudy(<0.70, 0.62, 0.50>, 0.2)
#macro Coin(P) cylinder { 0, z*0.022, 0.055 texture { Gold } rotate <Roll(-35, 35), Roll(-35, 35), 0> translate P } #end
#declare Den = function(x, y) {
  max(-1, Slab(-0.40, -0.40, 0.72, 1.45), Slab(-1.00, 0.22, 0.30, 1.62), Slab(0.22, -1.00, 0.30, 1.70),
      Slab(-1.05, -1.05, 0.42, 1.95), Slab(-1.36, 0.66, 0.20, 0.85), Slab(0.66, -1.36, 0.20, 0.80), Slab(-0.62, 0.86, 0.16, 0.62),
      Slab(0.86, -0.62, 0.16, 0.55))
}
union {
  Patch(2.0, Barren)
  // a horned rock around the mouth of a cave that looks at the viewer
  difference {
    Massif(Den, 2.0, 9, BeddedRock(<0.24, 0.19, 0.20>, <0.42, 0.35, 0.34>), Cloudy(<0.50, 0.42, 0.39>, 0.2))
    sphere { 0, 1 scale <0.64, 0.80, 1.12> translate <0, 0.95, 0.18> rotate z*-45 translate <-0.35, -0.35, 0> texture { Ember } }
    plane { z, 0.02 }
  }
  union {
    // horns of stone, bent upwards
    #for (S, -1, 1, 2)
      #for (H, 0, 1)
        #local Foot = <S*(0.80 + 0.42*H), -0.10, 1.36 - 0.50*H>; #local Long = 0.85 - 0.25*H;
        #for (K, 0, 7)
          #local T = K/8; #local N = (K + 1)/8;
          Limb(Foot + <S*0.55*sin(T*1.6), 0.12*T, 0.25*T + 0.75*T*T>*Long, 0.15*(1.03 - T),
              Foot + <S*0.55*sin(N*1.6), 0.12*N, 0.25*N + 0.75*N*N>*Long, 0.15*(1.03 - N))
        #end
      #end
    #end
    // teeth over the entrance
    #for (I, 0, 4)
      #local X = -0.40 + I*0.20; #local Lip = 0.18 + 1.10*sqrt(1 - pow(X/0.64, 2)); #local Long = 0.34 - 0.12*mod(I, 2);
      cone { <X, 0.84, Lip + 0.06>, 0.085, <X*0.94, 0.92, Lip - Long>, 0.005 }
    #end
    texture { OldHorn }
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
