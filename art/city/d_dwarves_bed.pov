// make: size=200x200 cut=stand
#declare Race = "dwarves";
#include "kit.inc"
#include "_decor.inc"
BedDecor()
