// make: size=512x512
#include "kit.inc"
#include "monsters.inc"
BossRaised()
object { Troll(0) BossStand() }
