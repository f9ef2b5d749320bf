// make: size=220x330 cut=stand
#include "kit.inc"
TreeFrame()
object { Conifer(2.1, PineGreen) }
