#pragma once

#include "server/realm.h"

/// Lets the players of a kingdom meet: they attack, scout and reinforce each other, fight in the field,
/// rally, hold land together, and trade. To be called before the kingdom gets what was stored of it.
void let_players_meet(Realm& realm);
