// make: size=200x200 cut=stand
#declare Race = "elves";
#include "kit.inc"
#include "_decor.inc"
FireDecor()
