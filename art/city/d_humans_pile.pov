// make: size=200x200 cut=stand
#include "kit.inc"
#include "_decor.inc"
PileDecor()
