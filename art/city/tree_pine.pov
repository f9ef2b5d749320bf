// make: size=220x330 cut=stand
#include "kit.inc"
#include "_tree.inc"
TreeFrame()
// Boughs hang in tiers: dark where the next tier shades them, up to Hidden, and bright at their tips.
#macro Tier(Low, High, R, Hidden)
  #local Bough = texture {
    pigment {
      gradient x color_map {
        [Hidden srgb <0.05, 0.14, 0.11>] [Hidden + 0.20 srgb <0.13, 0.32, 0.18>]
        [0.86 srgb <0.24, 0.48, 0.23>] [1 srgb <0.34, 0.58, 0.29>]
      }
      scale 1.15
    }
    finish { diffuse 0.95 }
  }
  cone { z*(Low + (High - Low)*0.2), R*0.72, z*High, 0.02 Plain(<0.05, 0.14, 0.10>) }
  #local Count = 8 + floor(R*10); #local Long = sqrt(R*R + (High - Low)*(High - Low));
  #for (L, 0, 1) #for (I, 0, Count - 1)
    object {
      Needles texture { Bough } scale <Long, R*0.95 + 0.05, Long*0.6>*(L ? 0.80 : 1)*Roll(0.93, 1.07)
      rotate y*(degrees(atan2(High - Low, R)) - L*7) translate z*(High + L*0.02)
      rotate z*(360*(I + L*0.5)/Count + Roll(-5, 5))
    }
  #end #end
#end
union {
  Bole(0.085, 0.5, Bark)
  Tier(0.20, 0.78, 0.64, 0.42) Tier(0.66, 1.18, 0.52, 0.42) Tier(1.08, 1.54, 0.40, 0.42) Tier(1.45, 1.85, 0.28, 0.36)
  Tier(1.77, 2.14, 0.17, 0)
}
