/*
 * Compiles the JSON reader and writer of battle reports once.
 */
#include "game/march/battle_report.h"

template bool json::read(json::Reader&, BattleReport&);
template void json::write(json::Writer&, const BattleReport&);
