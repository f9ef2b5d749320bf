// make: size=384x384
#include "kit.inc"
#include "_mountain.inc"
#declare Dice = seed(2);
Frame(1.85, 0, 0.70) Daylight(true)
Mountain(1.38, 1.30, GreyRock, GreyFlat)
