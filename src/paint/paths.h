#pragma once

#include "kingdom/kingdom.h"

namespace paint {

/// Worn ways between bridges, gates and passes. Nobody needs them to walk: they tell where others do.
std::vector<WaterLine> make_paths(const Kingdom& kingdom);

}  // namespace paint
