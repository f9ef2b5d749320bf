#pragma once

#include <algorithm>

#include "base/ordered_map.h"

namespace rules {

/// Whether a stock holds all that is wanted of it. What rounding has taken from it doesn't count.
template <class Key>
bool holds(const OrderedMap<Key, double>& stock, const OrderedMap<Key, double>& wanted) {
    constexpr double ROUNDED = 0.01;
    return std::ranges::all_of(
        wanted, [&](const auto& part) { return part.second <= stock.get(part.first) + ROUNDED; });
}

}  // namespace rules
