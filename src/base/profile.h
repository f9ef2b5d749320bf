#pragma once

#include <string>
#include <string_view>

#include "base/clock.h"
#include "base/ordered_map.h"

/// Where the time of a frame goes. Until somebody turns this on, it costs a comparison:
///
///     double t0 = clocks::steady();
///     draw_ground();
///     t0 = profile::lap("map.ground", t0);
///     draw_cities();
///     profile::add("map.cities", t0);
namespace profile {

inline bool on = false;

/// Microseconds by name, until somebody clears them.
inline OrderedMap<std::string, double> spent;

inline void add(std::string_view key, double start) {
    if (on) spent[std::string(key)] += (clocks::steady() - start) * 1e6;
}

/// The same, and answers the time for the next lap.
inline double lap(std::string_view key, double start) {
    if (!on) return start;
    add(key, start);
    return clocks::steady();
}

}  // namespace profile
