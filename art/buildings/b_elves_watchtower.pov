// make: size=512x704
#declare Race = "elves";
#include "kit.inc"
#include "_peoples.inc"
Watchtower()
