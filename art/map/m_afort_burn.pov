// make: size=512x512
#include "kit.inc"
#include "_fort.inc"
Fort(1)
