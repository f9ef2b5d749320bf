// make: size=220x300 cut=stand
#declare Race = "orcs";
#include "kit.inc"
TreeFrame()
object { DeadTree(1.75) rotate z*20 }
