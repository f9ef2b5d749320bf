// make: size=320x320
#include "kit.inc"
#include "_forest.inc"
Grove(8, 0.90)
