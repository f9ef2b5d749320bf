#pragma once

#include <array>
#include <optional>

#include "base/ordered_map.h"
#include "content/kinds.h"
#include "content/table.h"

inline constexpr std::array SPEEDUPS{Speedup::min_60, Speedup::min_15,
                                     Speedup::min_5};  ///< the largest first

/// Speedups that finish some work with the least waste, or all there are.
struct SpeedupPlan {
    ByKind<Speedup, int> counts{};

    int items() const;
    int minutes() const;
};

namespace rules {

/// Nothing when there is nothing to use, or nothing to finish.
std::optional<SpeedupPlan> speedup_plan(double seconds_left, const OrderedMap<Speedup, int>& have);

}  // namespace rules
