// make: size=512x448
#declare Race = "orcs";
#include "kit.inc"
#include "_peoples.inc"
Quarry()
