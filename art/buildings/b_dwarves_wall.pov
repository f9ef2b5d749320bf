// make: size=512x512
#declare Race = "dwarves";
#include "kit.inc"
#include "_peoples.inc"
Wall()
