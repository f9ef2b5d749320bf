// make: size=200x240 cut=stand
#declare Race = "orcs";
#include "kit.inc"
#include "_decor.inc"
FenceDecor()
