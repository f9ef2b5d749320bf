// make: size=512x512
#include "kit.inc"
#include "monsters.inc"
BossFrame()
object { Golem(1) BossStand() }
