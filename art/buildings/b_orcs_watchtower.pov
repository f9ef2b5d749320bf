// make: size=512x704
#declare Race = "orcs";
#include "kit.inc"
#include "_peoples.inc"
Watchtower()
