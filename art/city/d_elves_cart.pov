// make: size=200x190
#declare Race = "elves";
#include "kit.inc"
#include "_decor.inc"
CartDecor()
