// make: size=200x240 cut=stand
#declare Race = "elves";
#include "kit.inc"
#include "_decor.inc"
TentDecor()
