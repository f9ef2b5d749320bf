#include <fmt/core.h>

#include "battle/battle_sim.h"
#include "content/data.h"

// Prints what troops, heroes, cards, artifacts and guards are worth in a battle, for whoever tunes data/.
// Most figures are matches: how many plain soldiers hold their own against the thing in question.

namespace {

constexpr double ARMY = 1000;
constexpr int FIGHTS = 30;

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

double match_with(BattleHero hero, double power) {
    BattleForce force = mixed(ARMY);
    hero.power = power;
    force.heroes = {std::move(hero)};
    return match(force);
}

void print_heroes() {
    fmt::print("\n\n{} soldiers with a hero's skill, fresh and of twice the power\n", ARMY);
    for (const Hero& row : data().heroes) {
        const BattleHero hero{.name = row.name, .skill = {row.active_skill.name, row.active_skill.effect}};
        fmt::print("{:<16}{:>10}{:>12}{:10.0f}{:10.0f}\n", row.id.text(), name_of(row.rarity),
                   name_of(row.active_skill.effect.kind), match_with(hero, 1), match_with(hero, 2));
    }
}

/// Two squads under a hero, against a garrison: here every card can show what it is worth.
double match_with(std::vector<BattleCard> cards, double power) {
    BattleHero hero{
        .name = "Герой", .power = power, .skill = {"Залп", {.kind = SkillKind::volley, .k = 0.3, .hits = 5}}};
    hero.cards = std::move(cards);
    BattleForce force = mixed(ARMY);
    force.groups.front().squad = 1;
    force.heroes = {std::move(hero)};
    return match(force);
}

void print_cards() {
    fmt::print(
        "\n{} soldiers with a fresh hero and a card of level 1, and with twice the power and level 5\n",
        ARMY);
    fmt::print("{:<38}{:10.0f}{:10.0f}\n", "none", match_with(std::vector<BattleCard>{}, 1),
               match_with(std::vector<BattleCard>{}, 2));
    for (const SkillCard& card : data().cards)
        fmt::print("{:<16}{:>10}{:>12}{:10.0f}{:10.0f}\n", card.id.text(), name_of(card.rarity),
                   name_of(card.effect.kind), match_with(std::vector{battle_card(card, 1)}, 1),
                   match_with(std::vector{battle_card(card, 5)}, 2));
}

void print_artifacts() {
    fmt::print("\n{} soldiers with what an artifact does in battle, at its first level and its last\n", ARMY);
    for (const Artifact& row : data().artifacts) {
        fmt::print("{:<16}", row.id.text());
        for (const int level : {1, row.max_level}) {
            BattleForce force = mixed(ARMY);
            force.arts = {{.name = row.name, .power = 1 + 0.1 * (level - 1), .effect = row.active.fx}};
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

/// Squads of 3000 soldiers, each with a hero who has grown a little.
BattleForce rally(int squads, int tier) {
    BattleForce force;
    for (int squad = 0; squad < squads; ++squad) {
        for (BattleGroup& group : mixed(3000, tier).groups) {
            group.squad = squad;
            force.groups.push_back(std::move(group));
        }
        force.heroes.push_back(
            {.squad = squad, .power = 1.5, .skill = {"Удар", {.kind = SkillKind::burst, .k = 1.2}}});
    }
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
                fmt::print("{:6} {:3.0f}%", squads, 100 * (1 - result.def.front().n / row.hp));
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
    print_cards();
    print_artifacts();
    print_guards();
    print_behemoths();
}
