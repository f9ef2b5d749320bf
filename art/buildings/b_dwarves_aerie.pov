// make: size=512x704
#declare Race = "dwarves";
#include "kit.inc"
#include "_peoples.inc"
Aerie()
