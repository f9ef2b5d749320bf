// make: size=512x512
#include "kit.inc"
#include "monsters.inc"
DragonFrame()
object { Dragon(2) BossStand() }
