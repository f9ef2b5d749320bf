// make: size=320x320
#include "kit.inc"
#include "_forest.inc"
Grove(3, 0.22)
