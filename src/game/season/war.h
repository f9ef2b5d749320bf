#pragma once

#include <array>
#include <cstdint>

#include "base/geometry.h"
#include "content/bonuses.h"
#include "game/progress/day.h"

// The war of kingdoms: three camps fight for holy places on a map of their own, season after season. The
// clock alone says which season it is and what phase it is in.

enum class WarPhase : std::uint8_t { prep, war, end };
template <>
inline constexpr auto names_of<WarPhase> = std::array{"prep", "war", "end"};

struct WarSeason {
    std::int64_t number = 0;  ///< players see one more
    std::int64_t start = 0, war_start = 0, war_end = 0, end = 0;
    WarPhase phase = WarPhase::prep;
};

namespace war {

inline constexpr std::int64_t SEASON = 28 * DAY_S;
inline constexpr std::int64_t PREPARATION = 2 * DAY_S;
inline constexpr std::int64_t FIGHTING = 25 * DAY_S;
/// The town hall that a city needs to move to the war's map.
inline constexpr int MIN_TOWN_HALL = 3;

WarSeason season_at(std::int64_t t);

struct Camp {
    Id id;
    const char *name, *tag;
    Race race;
    Vec2 base;  ///< near it stands its fort
};
/// The home kingdom first; the server plays the others.
const std::array<Camp, 3>& camps();
/// Null when there is no such camp.
const Camp* camp(Id id);
/// Stands where a holy place belongs to no camp.
inline Id nobody() { return "n"_id; }

/// A holy place; whoever's camp holds it has its bonus.
struct Place {
    const char* name;
    int level;
    Bonuses bonus;
    const char* bonus_text;
};
/// The altar first, then the six shrines.
const std::array<Place, 7>& places();

/// Who guards a place of that level: more of them when it has never been taken.
const Army& neutral_guard(int level);
const Army& owners_guard(int level);

/// What another kingdom sends against a holy place of that level, in the war's week 0 and later.
Army rival_army(int level, int week);

}  // namespace war
