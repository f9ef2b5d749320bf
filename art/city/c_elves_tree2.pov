// make: size=220x320 cut=stand
#declare Race = "elves";
#include "kit.inc"
TreeFrame()
object { LeafTree(1.75, Greens(<0.86, 0.56, 0.66>)) rotate z*160 }
