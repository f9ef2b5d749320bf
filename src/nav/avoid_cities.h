#pragma once

#include "kingdom/kingdom.h"

/// Bends a way around the cities of others that lie right on it, as far as water and rock allow. Those
/// through which it still leads are added to `thru`. For ways that no search has found.
void avoid_cities(const Kingdom& kingdom, Id uid, bool flies, std::vector<Vec2>& way,
                  std::vector<Vec2>& thru);
