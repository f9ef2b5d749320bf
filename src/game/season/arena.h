#pragma once

#include "battle/replay.h"
#include "game/state.h"

// In the arena heroes fight without their player's soldiers: each leads a squad that exists only for the
// fight. Expeditions are fought in the same way.

/// A hero as a replay shows him.
struct ArenaHero {
    HeroId id;
    std::string name;
    int level = 0;
    int squad = 0;
    int rage = 0;  ///< with which he begins

    static constexpr Fields fields{field("id", &ArenaHero::id, omit_empty), field("name", &ArenaHero::name),
                                   field("level", &ArenaHero::level), field("squad", &ArenaHero::squad),
                                   field("rage0", &ArenaHero::rage, omit_empty)};
};

/// A fight in the arena, to be shown.
struct ArenaReplay : Replay {
    std::vector<ArenaHero> heroes_a, heroes_b;  ///< by the squads that they lead
    Race race_a = Race::none, race_b = Race::none;
    std::string name_a, name_b;
    bool win = false;

    static constexpr Fields fields{field("ga", &ArenaReplay::groups_a, all_or_nothing),
                                   field("gb", &ArenaReplay::groups_b, all_or_nothing),
                                   field("frames", &ArenaReplay::frames),
                                   field("events", &ArenaReplay::events, omit_empty),
                                   field("ha", &ArenaReplay::heroes_a),
                                   field("hb", &ArenaReplay::heroes_b),
                                   field("race_a", &ArenaReplay::race_a),
                                   field("race_b", &ArenaReplay::race_b),
                                   field("name_a", &ArenaReplay::name_a),
                                   field("name_b", &ArenaReplay::name_b),
                                   field("win", &ArenaReplay::win)};
};

namespace arena {

inline constexpr int SQUADS = 3;        ///< the most that a side has
inline constexpr int TRIES = 5;         ///< attacks on other players in a day
inline constexpr double RATING = 1000;  ///< with which everybody begins

/// Those of the heroes whom the player has, each once.
std::vector<HeroId> owned(const GameState& state, const std::vector<HeroId>& heroes);
/// The same, but no more than can fight.
std::vector<HeroId> fighters(const GameState& state, const std::vector<HeroId>& heroes);
/// Who defends a player: those whom he has chosen, as far as he still has them, else his highest.
std::vector<HeroId> defenders(const GameState& state, const std::vector<HeroId>& chosen);

/// The heroes, each with the squad that he leads.
BattleForce squads(const GameState& state, const std::vector<HeroId>& heroes);
std::vector<ArenaHero> leaders(const GameState& state, const std::vector<HeroId>& heroes);
/// What there is to see of a fight, but for who has fought it.
ArenaReplay replay_of(const BattleResult& result);

/// Heroes of one player attack those of another. The same heroes always fight the same fight.
ArenaReplay duel(const GameState& attacker, const std::vector<HeroId>& heroes, const GameState& defender,
                 const std::vector<HeroId>& defenders);

/// What an attacker's rating gains or loses by a fight; the defender's changes the other way.
int rating_change(double attacker, double defender, bool win);

}  // namespace arena
