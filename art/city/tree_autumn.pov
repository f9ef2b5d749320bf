// make: size=220x300 cut=stand
#include "kit.inc"
#declare Dice = seed(5);
TreeFrame()
object { LeafTree(1.65, AutumnRed) rotate z*110 }
