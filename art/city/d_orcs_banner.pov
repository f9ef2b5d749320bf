// make: size=140x340 cut=stand
#declare Race = "orcs";
#include "kit.inc"
#include "_decor.inc"
BannerDecor()
