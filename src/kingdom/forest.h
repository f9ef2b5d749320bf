#pragma once

#include "kingdom/field_mask.h"
#include "kingdom/map_object.h"
#include "kingdom/terrain.h"

/// Forest, rocks and swamps of a ring map. They follow from its shape, from what stands on it from the first
/// day on, and from the rules, to the last cell the same on every machine.
namespace forest {

/// Forests that somebody painted for one map: a cell is forest when it is not 0. Either may be empty.
struct Painted {
    std::vector<std::uint8_t> field;  ///< taken as it is
    std::vector<std::uint8_t> drawn;  ///< a sketch, whose edges are smoothed
};
/// Whether any grows on maps to come, if a developer says so. Otherwise the rules do.
inline std::optional<bool> tried;

/// The forest of a map; nothing where none grows.
std::optional<FieldMask> make(const Terrain& terrain, std::int64_t seed);

FieldMask grow(const Terrain& terrain, std::int64_t seed, std::span<const MapObject> objects,
               const Painted& painted);

/// How much wider the banks stay free of objects on a map with forest.
double keep(int size);

}  // namespace forest
