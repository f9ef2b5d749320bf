#pragma once

#include "battle/battle_sim.h"
#include "game/march/others.h"
#include "game/march/sides.h"
#include "game/state.h"

// How the sides of a fight on the map enter it, and how it would end.

/// All that `BattleSim::start` takes.
struct FightSetup {
    BattleForce att, def;
    BattleOptions options;
};

/// How many of some trial fights the player would win.
struct FightForecast {
    int wins = 0, runs = 0;
};

/// What a player should know before he sends an army to fight.
struct FightWarning {
    enum class Level : std::uint8_t { none, medium, low };

    Level level = Level::none;   ///< how bad his chances are
    double mine = 0, enemy = 0;  ///< the strength of both armies
    std::optional<FightForecast> forecast;
};

namespace rules {

/// A march as squads; one without has a single one.
std::vector<Squad> squads_of(const March& march);

/// Squads of the player against an object. `march` is whose they are; where their figures stand, the caller
/// says in `options.units`.
FightSetup fight_setup(const GameState& state, std::span<const Squad> squads, const MapObject& object,
                       Id march, std::uint32_t seed);

EnemyInfo enemy_info(const GameState& state, const MapObject& object);

inline constexpr int FORECAST_RUNS = 5;
/// Nothing where nobody would fight, and for behemoths, which nobody beats at once.
std::optional<FightForecast> fight_forecast(const GameState& state, std::span<const Squad> squads,
                                            const MapObject& object, int runs = FORECAST_RUNS);

FightWarning fight_warn(const GameState& state, std::span<const Squad> squads, const MapObject& object,
                        MarchKind kind);
/// Against another player's march: the strength of both decides.
FightWarning fight_warn(std::span<const Squad> squads, const FieldMarch& march, MarchKind kind);

}  // namespace rules
