#pragma once

#include "game/march/orders.h"
#include "game/state.h"

// How armies leave the city.

/// One of several squads that the player sends as one army.
struct SquadOrder {
    OrNone<HeroId> hero;
    Army troops;

    static constexpr Fields fields{field("hero", &SquadOrder::hero), field("troops", &SquadOrder::troops)};
};

namespace rules {

/// Why an army cannot go; "" when it can.
std::string march_block(GameState& state, const MarchTarget& target, const Army& army, HeroId hero,
                        MarchKind kind, HeroId hero2 = {});

/// Sends an army to a target, or to a point when there is none. `stay`: it stands where it has won. Scouts go
/// without soldiers and heroes.
ActionResult send_march(GameState& state, const MarchTarget& target, const Army& army, OrNone<HeroId> hero,
                        MarchKind kind, OrderPoint to, OrNone<HeroId> hero2, bool stay);

std::string rally_block(GameState& state, const MarchTarget& target, const std::vector<SquadOrder>& squads);
/// Sends several squads as one army, to a behemoth.
ActionResult send_rally(GameState& state, const MarchTarget& target, const std::vector<SquadOrder>& squads);

/// The seconds that an army needs for its way out of the city.
std::int64_t send_time(const GameState& state, std::span<const Vec2> path, const Army& army, HeroId hero);

/// Puts a new march onto the map and answers its id. With `strict`, none leaves where there is no real way;
/// the answer then is empty. Its soldiers are still in the city, too: whoever calls takes them out.
Id add_march(GameState& state, March march, bool strict);

}  // namespace rules
