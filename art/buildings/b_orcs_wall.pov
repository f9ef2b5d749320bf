// make: size=512x512
#declare Race = "orcs";
#include "kit.inc"
#include "_peoples.inc"
Wall()
