// make: size=140x340 cut=stand
#include "kit.inc"
#include "_decor.inc"
BannerDecor()
