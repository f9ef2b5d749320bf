// make: size=512x512
#include "kit.inc"
#include "monsters.inc"
BossRaised()
object { Golem(0) BossStand() }
