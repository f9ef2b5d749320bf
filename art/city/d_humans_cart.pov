// make: size=200x190
#include "kit.inc"
#include "_decor.inc"
CartDecor()
