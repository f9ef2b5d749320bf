/*
 * Compiles the JSON reader for GameTable, which the header leaves extern.
 */
#include "content/game.h"

template bool json::read(json::Reader&, GameTable&);
