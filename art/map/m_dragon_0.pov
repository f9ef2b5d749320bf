// make: size=512x512
#include "kit.inc"
#include "monsters.inc"
DragonFrame()
object { Dragon(0) BossStand() }
