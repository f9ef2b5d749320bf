// make: size=384x384
#include "kit.inc"
#include "_mountain.inc"
#declare Dice = seed(6);
Frame(1.85, 0, 0.70) Daylight(true)
#declare Ochre = BeddedRock(<0.56, 0.37, 0.25>, <0.74, 0.54, 0.37>)
Mountain(0.85, 2, Ochre, Cloudy(<0.80, 0.63, 0.45>, 0.2))
