#pragma once

#include <string_view>

#include "engine/material.h"

namespace Gfx {

/// The one material that all share: "water", "shadow", "flag", "grade" or "soil". To set parameters for one
/// item alone, take a `copy()` first.
///
///     Material river = Gfx::mat("water").copy();
///     river.set("rapids", 1);
Material mat(std::string_view name);

/// After so many units along a strip of water the pattern of its rapids repeats.
inline constexpr double WATER_AL_PERIOD = 4096;

}  // namespace Gfx
