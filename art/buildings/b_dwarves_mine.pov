// make: size=512x448
#declare Race = "dwarves";
#include "kit.inc"
#include "_peoples.inc"
Mine()
