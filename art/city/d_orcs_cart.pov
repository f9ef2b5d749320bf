// make: size=200x190
#declare Race = "orcs";
#include "kit.inc"
#include "_decor.inc"
CartDecor()
