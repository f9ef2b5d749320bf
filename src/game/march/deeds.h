#pragma once

#include <optional>
#include <string_view>

#include "game/march/others.h"
#include "game/state.h"

struct MapObject;

namespace rules {

/// What the player's armies can do to something on the map, and how the order for it reads.
struct MarchDeed {
    MarchKind kind{};
    std::string_view caption;
};

/// Nothing for friends, and for what takes more than a single army.
std::optional<MarchDeed> march_deed(const GameState& state, const MapObject& object);
std::optional<MarchDeed> march_deed(const GameState& state, const FieldMarch& march);

}  // namespace rules
