// make: size=200x200 cut=stand
#declare Race = "orcs";
#include "kit.inc"
#include "_decor.inc"
FireDecor()
