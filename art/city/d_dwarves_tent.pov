// make: size=200x240 cut=stand
#declare Race = "dwarves";
#include "kit.inc"
#include "_decor.inc"
TentDecor()
