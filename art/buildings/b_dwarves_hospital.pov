// make: size=512x560
// White with lime, and a hot spring that smells of eggs and helps against everything.
#declare Race = "dwarves";
#include "kit.inc"
#include "_dwarves.inc"
BuildingFrame()
#declare Carved = Lime;

#macro Cross(S)
  union {
    object { ShieldPlate(S*1.5, <0.16, 0.46, 0.44>) translate y*-S*0.16 }
    object { Block(<-S, 0, -S*0.34>, <S, S*0.52, S*0.34>, 0.01, 0) }
    object { Block(<-S*0.34, 0, -S>, <S*0.34, S*0.54, S>, 0.01, 0) }
    texture { Ivory }
  }
#end
// A vault of copper over a ward, L deep, its white gable at the origin and facing +y
#macro Vault(L, R)
  union {
    intersection { cylinder { y*-L, 0, R } plane { -z, 0 } texture { Patina } }
    intersection { cylinder { y*-0.1, y*0.03, R*0.90 } plane { -z, 0 } texture { Lime[0] } }
    #for (I, 0, 1)
      #local Y = -I*(L - 0.08);
      intersection {
        difference { cylinder { y*(Y - 0.09), y*(Y + 0.05), R*1.05 } cylinder { y*(Y - 1), y*(Y + 1), R*0.90 } }
        plane { -z, 0 }
        texture { BronzePlate }
      }
    #end
  }
#end
union {
  Plot(1.38, Earth) Rim(1.38, 40)
  Cliffs(0.92, 0.92, -0.10, -1.6, 0.03, 1.02, 0)
  #local R = 0.66; #local High = TopHeight(-0.78, -0.78) - R*1.05 - 0.05;
  Cliffs(0.46, 0.46, -0.50, -1.7, 1.0, High, 0)
  object { Vault(0.7, R) OnFront(-0.56, 0, High + 0.05) }
  #for (S, -1, 1, 2) object { Vault(0.7, 0.27) OnFront(-0.56, S*0.96, High + 0.05) } #end
  object { Cross(0.24) OnFront(-0.50, 0, High + 0.30) }
  #for (I, -1, 1) object { Light(0.18, 0.28) OnFront(-0.50, 0.28 + I*0.46, 1.24) } #end
  object { Portal(0.42, 0.54) OnFront(-0.10, 0.0, 0.03) }
  #for (S, -1, 1, 2) object { Light(0.22, 0.30) OnFront(-0.10, S*0.80, 0.36) } #end
  StackAt(0.35, 0.25, 0.15, 1.0, 0.27)
  // the spring
  #for (I, 0, 13)
    object {
      Chunks[mod(I, 6)] scale <0.17, 0.21, 0.24> translate x*0.46 rotate z*I*25.7 translate <0.62, 0.62, 0.10>
      texture { Pick(Carved) }
    }
  #end
  cylinder {
    <0.62, 0.62, 0.03>, <0.62, 0.62, 0.13>, 0.44
    texture {
      pigment {
        bozo turbulence 0.4 color_map { [0.2 srgb <0.25, 0.68, 0.68>] [0.8 srgb <0.55, 0.88, 0.84>] } scale 0.2
      }
      normal { ripples 0.2 scale 0.1 } finish { diffuse 0.8 specular 0.5 roughness 0.02 emission 0.08 }
    }
  }
  // somebody is better already
  object { DwarfHead(RedBeard) rotate z*60 scale 0.36 translate <0.52, 0.68, 0.22> }
  #for (K, 0, 1)
    object {
      Block(<-1.2, 1.02 + K*0.17 - 0.03, 0.02>, <0.05, 1.12 + K*0.17 - 0.03, 0.11>, 0.03, 0.01)
      Plain(<0.34, 0.23, 0.15>)
    }
    Flowers(<-1.15, 1.0 + K*0.17, 0.07>, <0.0, 1.08 + K*0.17, 0.07>, 16, (K ? <0.62, 0.42, 0.78> : <0.95, 0.92, 0.96>))
  #end
  object { Barrel(0.26) translate <1.12, -0.18, 0.03> } object { Barrel(0.22) translate <1.14, -0.50, 0.03> }
}
