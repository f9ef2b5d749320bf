// make: size=320x320
#include "kit.inc"
#include "_forest.inc"
Grove(5, 0.45)
