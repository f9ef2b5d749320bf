// make: size=1024x1024
#declare Race = "orcs";
#include "kit.inc"
#include "_peoples.inc"
#include "_peoples_town_hall.inc"
TownHall()
