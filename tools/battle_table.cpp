#include <fmt/format.h>

#include "battle/battle_sim.h"
#include "content/game.h"
#include "content/heroes.h"
#include "content/talents.h"
#include "content/world.h"
#include "game/heroes/artifacts.h"
#include "game/heroes/forces.h"
#include "game/heroes/talents.h"

// Prints what troops, heroes, cards, artifacts and guards are worth in a battle, for whoever tunes data/.
// Most figures are matches: how many plain soldiers hold their own against the thing in question.

namespace {

constexpr double ARMY = 1000;
constexpr int FIGHTS = 30;
constexpr std::array LEVELS{1, 20, 40};

/// Somebody who has every hero, and has brought all of them to a level.
class Player {
    GameClock clock_;

  public:
    GameState state{clock_};

    explicit Player(int level) {
        const double share = level / 40.0;
        for (const Hero& hero : data().heroes) {
            state.heroes[hero.id] = {
                .level = level, .skill = 1 + math::to_int(4 * share), .stars = 1 + math::to_int(5 * share)};
            learn_all(hero.id);
        }
    }

    /// Adds a hero to a side, who helps it by his skill alone.
    void lead(BattleForce& force, HeroId hero, int squad = -1) const {
        rules::hero_opts(state, hero, force, false, squad);
    }

  private:
    /// Spends the points from above, branch after branch: what serves a hero's skill stands in his first two.
    void learn_all(HeroId hero) {
        for (const TalentBranch* const branch : rules::hero_branches(hero))
            for (int node = 0; node < std::ssize(branch->nodes); ++node)
                while (rules::learn_talent(state, hero, branch->id, node)) {
                }
    }
};

const Player& player(int level) {
    static OrderedMap<int, std::unique_ptr<Player>> players;
    auto& known = players[level];
    if (!known) known = std::make_unique<Player>(level);
    return *known;
}

BattleForce soldiers(TroopType type, double size) { return {.groups = npc_groups({{Troop{type, 1}, size}})}; }

BattleForce mixed(double size, int tier = 1) {
    Army army;
    for (const TroopType type : {TroopType::infantry, TroopType::cavalry, TroopType::archer, TroopType::mage})
        army[{type, tier}] = size / 4;
    return {.groups = npc_groups(army)};
}

/// How many soldiers of the army that `enemy` makes match a force, attacking it and defending against it by
/// turns.
template <class Enemy>
double match(const BattleForce& force, Enemy enemy) {
    double low = 1, high = 1e5;
    while (high / low > 1.005) {
        const double size = std::sqrt(low * high);
        int won = 0;
        for (int i = 0; i < FIGHTS; ++i) {
            const BattleOptions opts{
                .seed = static_cast<std::uint32_t>(i), .garrison_b = true, .quick = true};
            won += i % 2 == 0 ? BattleSim::fight(force, enemy(size), opts).att_win
                              : !BattleSim::fight(enemy(size), force, opts).att_win;
        }
        (won * 2 > FIGHTS ? low : high) = size;
    }
    return high;
}

double match(const BattleForce& force, int tier = 1) {
    return match(force, [&](double size) { return mixed(size, tier); });
}

void print_troops() {
    fmt::print("Soldiers of a column's type who match {} of the row's\n{:<16}", ARMY, "");
    for (const TroopType type : TROOP_TYPES) fmt::print("{:>10}", name_of(type));
    for (const TroopType one : TROOP_TYPES) {
        fmt::print("\n{:<16}", name_of(one));
        for (const TroopType two : TROOP_TYPES)
            fmt::print("{:10.0f}",
                       match(soldiers(one, ARMY), [&](double size) { return soldiers(two, size); }));
    }
    fmt::print("\n\nSoldiers of tier 1 who match {}", ARMY);
    for (int tier = 1; tier <= TIERS; ++tier)
        fmt::print("\ntier {:<11}{:10.0f}", tier, match(mixed(ARMY, tier)));
}

void print_lengths() {
    fmt::print("\n\nSeconds for which armies fight, the shortest and the longest fight");
    for (const double size : {20, 100, 1000, 10000, 30000}) {
        fmt::print("\n{:<16}", size);
        for (const double lead : {1.0, 1.2, 2.0}) {
            int shortest = std::numeric_limits<int>::max(), longest = 0;
            for (std::uint32_t seed = 0; seed < FIGHTS; ++seed) {
                const BattleResult result =
                    BattleSim::fight(mixed(size * lead), mixed(size), {.seed = seed, .quick = true});
                shortest = std::min(shortest, result.seconds);
                longest = std::max(longest, result.seconds);
            }
            fmt::print("{:6.1f} : 1 {:4}{:4}", lead, shortest, longest);
        }
    }
}

void print_heroes() {
    fmt::print("\n\n{} soldiers with a hero's skill, at levels {}\n", ARMY, fmt::join(LEVELS, ", "));
    for (const Hero& hero : data().heroes) {
        fmt::print("{:<16}{:>10}{:>12}", hero.id.text(), name_of(hero.rarity),
                   name_of(hero.active_skill.effect.kind));
        for (const int level : LEVELS) {
            BattleForce force = mixed(ARMY);
            player(level).lead(force, hero.id);
            fmt::print("{:10.0f}", match(force));
        }
        fmt::print("\n");
    }
}

/// Squads that share one army, each under the same two heroes.
BattleForce squads_of_pairs(int squads, const Player& player, HeroId one, HeroId two) {
    BattleForce force;
    for (int squad = 0; squad < squads; ++squad) {
        for (BattleGroup& group : mixed(ARMY / squads).groups) {
            group.squad = squad;
            force.groups.push_back(std::move(group));
        }
        player.lead(force, one, squad);
        player.lead(force, two, squad);
    }
    return force;
}

void print_pairs() {
    constexpr std::array SQUADS{1, 5, 8};
    fmt::print(
        "\nTimes their number that {} squads match by the skills of the same pair of heroes, at levels {}\n",
        fmt::join(SQUADS, ", "), fmt::join(LEVELS, ", "));
    for (const Race race : RACE_KEYS)
        for (const Hero* const one : data().race_heroes(race))
            for (const Hero* const two : data().race_heroes(race)) {
                if (one >= two) continue;
                fmt::print("{:<10}{:<10}", one->id.text(), two->id.text());
                for (const int squads : SQUADS)
                    for (const int level : LEVELS)
                        fmt::print("{:7.1f}{}",
                                   match(squads_of_pairs(squads, player(level), one->id, two->id)) / ARMY,
                                   level == LEVELS.back() ? "   " : "");
                fmt::print("\n");
            }
}

/// Two squads under a hero who casts often, against a garrison: here every card can show what it is worth.
double match_with_card(const SkillCard* card, int hero_level, int card_level) {
    BattleForce force = mixed(ARMY);
    force.groups.front().squad = 1;
    player(hero_level).lead(force, "illariel");
    if (card) force.heroes.front().cards = {battle_card(*card, card_level)};
    return match(force);
}

void print_cards() {
    fmt::print("\n{} soldiers with a fresh hero and a card of level 1, and with a grown one and level 5\n",
               ARMY);
    fmt::print("{:<38}{:10.0f}{:10.0f}\n", "none", match_with_card(nullptr, 1, 1),
               match_with_card(nullptr, 40, 5));
    for (const SkillCard& card : data().cards)
        fmt::print("{:<16}{:>10}{:>12}{:10.0f}{:10.0f}\n", card.id.text(), name_of(card.rarity),
                   name_of(card.effect.kind), match_with_card(&card, 1, 1), match_with_card(&card, 40, 5));
}

void print_artifacts() {
    fmt::print("\n{} soldiers with what an artifact does in battle, at its first level and its last\n", ARMY);
    for (const Artifact& row : data().artifacts) {
        fmt::print("{:<16}", row.id.text());
        for (const int level : {1, row.max_level}) {
            BattleForce force = mixed(ARMY);
            force.arts = {{.name = row.name, .power = rules::artifact_power(level), .effect = row.active.fx}};
            fmt::print("{:10.0f}", match(force));
        }
        fmt::print("\n");
    }
}

void print_guard(std::string_view name, const Army& army, double bonus_def = 0) {
    fmt::print("\n{:<16}", name);
    for (int tier = 1; tier <= TIERS; ++tier)
        fmt::print("{:10.0f}", match({.groups = npc_groups(army, bonus_def)}, tier));
}

void print_guards() {
    const AiRules& ai = data().game.ai;
    fmt::print("\nSoldiers of tier 1, 2 and 3 who match a guard");
    for (const Camp& camp : data().world.camps) print_guard(camp.id.text(), camp.army);
    for (int level = 1; level <= data().game.mana_guards.top(); ++level)
        print_guard(fmt::format("spring {}", level), data().game.mana_guards.at(level));
    for (const AiCity& city : data().world.ai_cities) {
        Army army = ai.army_mix;
        for (auto& [troop, count] : army) count *= city.power * ai.garrison_per_power;
        print_guard(city.id.text(), army, ai.wall_def_bonus.get(city.id));
    }
}

/// Squads of 3000 soldiers under the heroes of one people, who have grown half their way.
BattleForce rally(int squads, int tier) {
    const auto& heroes = data().race_heroes(Race::humans);
    Army army;
    for (const BattleGroup& group : mixed(3000, tier).groups) army[*group.key] = group.count;
    BattleForce force;
    for (int squad = 0; squad < squads; ++squad)
        rules::add_squad(player(20).state, force, army,
                         heroes[static_cast<std::size_t>(squad) % heroes.size()]->id, {}, squad, {});
    return force;
}

void print_behemoths() {
    fmt::print("\n\nShare of its health that squads of 3000 take from a behemoth");
    for (const Behemoth& row : data().world.behemoths)
        for (int tier = 1; tier <= TIERS; ++tier) {
            fmt::print("\n{:<10}tier {}", row.id.text(), tier);
            for (const int squads : {1, 2, 4, 8, 16}) {
                const auto [force, boss] = BattleSim::boss_setup(row, row.hp, data().game);
                const BattleResult result = BattleSim::fight(
                    rally(squads, tier), force, {.max_t = data().game.boss_max_rounds, .boss = boss});
                fmt::print("{:6} {:3.0f}%", squads, 100 * (1 - result.def.front().count / row.hp));
            }
        }
    fmt::print("\n");
}

}  // namespace

int main() {
    try {
        use_data(Data::load("data"));
    } catch (const std::runtime_error& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
    print_troops();
    print_lengths();
    print_heroes();
    print_pairs();
    print_cards();
    print_artifacts();
    print_guards();
    print_behemoths();
}
