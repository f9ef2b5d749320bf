#pragma once

#include "game/march/sending.h"
#include "kingdom/kingdom.h"
#include "staging/land.h"
#include "staging/staged.h"

// What the states are made of.

namespace staging {

inline constexpr Troop FOOT{TroopType::infantry, 1}, BOW{TroopType::archer, 1}, STAFF{TroopType::mage, 1},
    HORSE{TroopType::cavalry, 1}, WING{TroopType::flying, 1};

/// The nearest one, which has to be there.
const MapObject& find(
    const GameState& game, ObjectKind kind, std::string_view what,
    const std::function<bool(const MapObject&)>& fits = [](const MapObject&) { return true; });
const MapObject& live_camp(const GameState& game);
const MapObject& camp_of_level(const GameState& game, int level);
const MapObject& boss(const GameState& game, Id sub);

/// Nobody has beaten it, and a behemoth is as strong as it can be.
void wake(GameState& game, const MapObject& object);

/// The player's heroes, the first ones again when there are too few.
HeroId hero(const GameState& game, std::size_t place);

// Armies that have to go. Answers their ids.
Id send(GameState& game, const MarchTarget& target, MarchKind kind, const Army& army, HeroId leader,
        OrderPoint to = {});
Id send_rally(GameState& game, const MapObject& boss, const std::vector<SquadOrder>& squads);
March& march(GameState& game, Id id);

/// It arrives now: the next tick lets it.
void arrive(GameState& game, Id id);
/// It has come that share of its way.
void move_on(GameState& game, Id id, double share);
/// It stands there.
void stand(GameState& game, Id id, Vec2 at);
/// What is due happens.
void tick(GameState& game);

// The states by what they are about.
std::span<const State> army_states();
std::span<const State> fight_states();
std::span<const State> rally_states();
std::span<const State> city_states();

}  // namespace staging
