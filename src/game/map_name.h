#pragma once

#include <array>
#include <cstdint>

#include "base/record.h"

/// The map that a city stands on: the players' home, or the land of the war between kingdoms.
enum class MapName : std::uint8_t { home, war };
template <>
inline constexpr auto names_of<MapName> = std::array{"home", "war"};
