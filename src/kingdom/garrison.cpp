/*
 * Sizes an army and cuts a guard down to a holder's share.
 */
#include "kingdom/garrison.h"

#include <cmath>

#include "base/math.h"

std::int64_t garrison::troops_n(const Army& army) { return math::to_int<std::int64_t>(army_size(army)); }

// Counts round down: of 25 and 9 troops a share of 0.1 leaves 2 and no entry.
Army garrison::owner_guard(const Army& guard, double owner_share) {
    Army left;
    for (const auto& [troop, count] : guard)
        if (const double share = std::floor(count * owner_share); share >= 1) left[troop] = share;
    return left;
}
