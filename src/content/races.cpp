#include "content/races.h"

template bool json::read(json::Reader&, RaceTable&);
