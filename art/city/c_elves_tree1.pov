// make: size=220x320 cut=stand
#declare Race = "elves";
#include "kit.inc"
#declare Bark = texture {
  pigment {
    bozo turbulence 0.3 color_map { [0.2 srgb <0.62, 0.62, 0.58>] [0.8 srgb <0.88, 0.87, 0.82>] }
    scale <0.05, 0.05, 0.12>
  }
  normal { wrinkles 0.4 scale <0.05, 0.05, 0.2> } finish { diffuse 0.9 }
}
TreeFrame()
object { LeafTree(1.85, Greens(<0.30, 0.60, 0.46>)) rotate z*50 }
