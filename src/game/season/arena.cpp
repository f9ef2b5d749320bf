/*
 * Turns lists of hero ids into a fight and its replay. `owned`, `fighters` and `defenders` narrow
 * a list to heroes that the player has; `squads` and `leaders` need such a list, as they
 * dereference what `own_hero` finds without a check. `duel` then gives both sides their starting
 * rage, lets `BattleSim` fight, and adds heroes, races and names to what `replay_of` keeps. A
 * hero's place in the list is his squad's number throughout, so `squads` and `leaders` must get
 * the same list in the same order.
 */
#include "game/season/arena.h"

#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/heroes.h"
#include "game/heroes/forces.h"
#include "game/heroes/heroes.h"

namespace {

/// In a duel heroes begin with some rage, and nobody gains from casting first.
BattleForce duellists(const GameState& state, const std::vector<HeroId>& heroes) {
    BattleForce force = arena::squads(state, heroes);
    for (BattleHero& hero : force.heroes) hero.rage += data().game.arena.rage_start;
    return force;
}

// Pairs heroes and rage by their place in the list. Where one list is shorter, the surplus of the
// other is left alone.
void show_rage(std::vector<ArenaHero>& heroes, const std::vector<int>& rage) {
    for (std::size_t i = 0; i < std::min(heroes.size(), rage.size()); ++i) heroes[i].rage = rage[i];
}

}  // namespace

std::vector<HeroId> arena::owned(const GameState& state, const std::vector<HeroId>& heroes) {
    std::vector<HeroId> owned;
    for (const HeroId id : heroes)
        if (rules::own_hero(state, id) && std::ranges::count(owned, id) == 0) owned.push_back(id);
    return owned;
}

std::vector<HeroId> arena::fighters(const GameState& state, const std::vector<HeroId>& heroes) {
    std::vector<HeroId> chosen = owned(state, heroes);
    // The minimum only lets the list shrink: of five heroes the first three stay, while two remain
    // two and aren't padded with empty ids.
    chosen.resize(std::min<std::size_t>(chosen.size(), SQUADS));
    return chosen;
}

std::vector<HeroId> arena::defenders(const GameState& state, const std::vector<HeroId>& chosen) {
    if (std::vector<HeroId> heroes = fighters(state, chosen); !heroes.empty()) return heroes;
    std::vector<HeroId> all;
    for (const auto& [id, record] : state.heroes) all.push_back(id);
    // Heroes of equal level keep their order in `state.heroes`, so the same state gives the same
    // defenders. A player without heroes gets an empty list.
    std::ranges::stable_sort(all, std::greater(), [&](HeroId id) { return state.heroes.at(id).level; });
    return fighters(state, all);
}

BattleForce arena::squads(const GameState& state, const std::vector<HeroId>& heroes) {
    BattleForce force;
    for (std::size_t i = 0; i < heroes.size(); ++i) {
        const OwnHero hero = *rules::own_hero(state, heroes[i]);
        // Levels up to 14 give tier 1, 15 to 24 tier 2, and from 25 on tier 3. A hero of level 20
        // thus leads 600 + 30 * 20 = 1200 soldiers of tier 2, all of his own type.
        const int tier = 1 + (hero.level >= 15) + (hero.level >= 25);
        const Army squad{{{hero.row.type(), tier}, 600.0 + 30 * hero.level}};
        rules::add_squad(state, force, squad, heroes[i], {}, static_cast<int>(i), {});
    }
    return force;
}

std::vector<ArenaHero> arena::leaders(const GameState& state, const std::vector<HeroId>& heroes) {
    std::vector<ArenaHero> leaders;
    for (const HeroId id : heroes) {
        const OwnHero hero = *rules::own_hero(state, id);
        const int squad = static_cast<int>(leaders.size());
        leaders.push_back({.id = id, .name = hero.row.name, .level = hero.level, .squad = squad});
    }
    return leaders;
}

ArenaReplay arena::replay_of(const BattleResult& result) {
    ArenaReplay replay;
    // Fills only the part inherited from `Replay`. Heroes, races and names stay at their defaults
    // until `duel` sets them.
    static_cast<Replay&>(replay) = ::replay_of(result, SideKey::a);
    for (BattleFrame& frame : replay.frames) {
        frame.rage_a.clear();
        frame.rage_b.clear();
    }
    // The events are built anew from the log: only kinds marked as deeds, and of each only the
    // fields named here.
    replay.events.clear();
    for (const BattleEvent& event : result.log)
        if (row_of(event.kind).is_deed)
            replay.events.push_back({.second = event.second,
                                     .side = event.side,
                                     .kind = event.kind,
                                     .who = event.who,
                                     .name = event.name,
                                     .value = event.value,
                                     .heal = event.heal});
    replay.win = result.att_win;
    return replay;
}

ArenaReplay arena::duel(const GameState& attacker, const std::vector<HeroId>& heroes,
                        const GameState& defender, const std::vector<HeroId>& defenders) {
    const ArenaRules& cfg = data().game.arena;
    const BattleResult result = BattleSim::fight(duellists(attacker, heroes), duellists(defender, defenders),
                                                 {.even_skills = cfg.rage_start > 0 && cfg.even_skills});
    ArenaReplay replay = replay_of(result);
    replay.heroes_a = leaders(attacker, heroes);
    replay.heroes_b = leaders(defender, defenders);
    // Read from the result, since `replay_of` has already emptied the rage in the replay's own
    // frames.
    if (!result.frames.empty()) {
        show_rage(replay.heroes_a, result.frames.front().rage_a);
        show_rage(replay.heroes_b, result.frames.front().rage_b);
    }
    replay.race_a = attacker.race;
    replay.race_b = defender.race;
    replay.name_a = attacker.pname;
    replay.name_b = defender.pname;
    return replay;
}

int arena::rating_change(double attacker, double defender, bool win) {
    constexpr double FACTOR = 32, TENFOLD = 400;  ///< the odds are ten to one at such a distance
    // Equal ratings expect 0.5, so a win gives 16 and a defeat takes 16. An attacker 400 points
    // ahead expects about 0.91: he gains 3 or loses 29.
    const double expected = 1 / (1 + math::pow(10, (defender - attacker) / TENFOLD));
    const int change = math::to_int(math::round(FACTOR * (win - expected)));
    // Rounding can reach 0 when the favourite wins by a wide margin: 800 points ahead, a win is
    // worth 0.3. The limit makes each fight move the rating by at least 1.
    return win ? std::max(1, change) : std::min(-1, change);
}
