/*
 * Compiles the JSON reader of `TroopTable` here once, as the header's `extern` declaration
 * demands.
 */
#include "content/troops.h"

template bool json::read(json::Reader&, TroopTable&);
