// make: size=384x384
#include "kit.inc"
#include "_mountain.inc"
#declare Dice = seed(3);
Frame(1.95, 0, 0.735) Daylight(true)
Mountain(1.47, 1.45, GreyRock, GreyFlat)
