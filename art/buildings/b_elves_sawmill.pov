// make: size=512x448
#declare Race = "elves";
#include "kit.inc"
#include "_peoples.inc"
Sawmill()
