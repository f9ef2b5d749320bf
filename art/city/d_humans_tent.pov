// make: size=200x240 cut=stand
#include "kit.inc"
#include "_decor.inc"
TentDecor()
