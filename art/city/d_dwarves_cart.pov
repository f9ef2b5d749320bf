// make: size=200x190
#declare Race = "dwarves";
#include "kit.inc"
#include "_decor.inc"
CartDecor()
