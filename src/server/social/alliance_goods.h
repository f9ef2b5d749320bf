#pragma once

#include <span>

#include "protocol/social.h"

// What alliances study, sell and give away.

/// A technology raises some bonuses of all members, by a share for each of its levels.
struct Technology {
    static constexpr int LEVELS = 5;

    Id id;
    const char *name, *icon;
    const char* gain;  ///< the sentence before the number
    std::vector<Bonus> bonuses;
    double per_level;

    /// "стройка быстрее на 4%".
    std::string text(int level) const;
};

namespace alliance_goods {

std::span<const Technology> technologies();
/// Null when there is none.
const Technology* technology(Id id);
/// Points that lead from a level to the next; 0 at the highest.
std::int64_t points_for_next(int level);

const std::vector<AllianceSocialView::Item>& shop();

/// What a member finds in a chest of that level.
Reward chest(int level);
/// Experience with which chests rise from a level to the next; 0 at the highest.
std::int64_t exp_for_next(int level);

}  // namespace alliance_goods
