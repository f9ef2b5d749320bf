// make: size=512x512
#declare Race = "elves";
#include "kit.inc"
#include "_peoples.inc"
Wall()
