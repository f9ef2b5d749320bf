/*
 * Compiles the JSON reader of `TalentTable` here once, as the header's `extern` declaration
 * demands.
 */
#include "content/talents.h"

template bool json::read(json::Reader&, TalentTable&);
