// make: size=220x300 cut=stand
#include "kit.inc"
TreeFrame()
object { LeafTree(1.75, OakGreen) }
