// make: size=210x192
#include "kit.inc"
#include "_mountain.inc"
#declare Dice = seed(4);
StandingFrame(1.6, 0.40) Daylight(true)
#declare Rocks3 = function(x, y) {
  max(-1, Slab(-0.10, -0.10, 0.17, 0.86), Slab(0.26, -0.18, 0.13, 0.56), Slab(-0.28, 0.20, 0.12, 0.42),
      Slab(0.16, 0.22, 0.12, 0.26))
}
Massif(Rocks3, 0.8, 9, GreyRock, GreyFlat)
