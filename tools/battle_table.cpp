#include <cstdio>

#include "battle/battle_sim.h"
#include "content/data.h"

// Prints what troops, heroes, cards and artifacts are worth in a battle, for whoever tunes data/. A worth is
// the number of plain soldiers who hold their own against 1000 with the thing in question.

namespace {

constexpr double ARMY = 1000;
constexpr int FIGHTS = 30;

BattleForce army(std::initializer_list<Troop> troops, double size) {
    Army army;
    for (const Troop troop : troops) army[troop] = size / static_cast<double>(troops.size());
    return {.groups = npc_groups(army)};
}
BattleForce mixed(double size, int tier = 1) {
    using enum TroopType;
    return army({{infantry, tier}, {cavalry, tier}, {archer, tier}, {mage, tier}}, size);
}

/// How many of the army that `enemy` makes hold their own against a force, as attackers and as defenders.
template <class Enemy>
double worth(const BattleForce& force, Enemy enemy) {
    double low = ARMY / 10, high = ARMY * 10;
    while (high / low > 1.005) {
        const double size = std::sqrt(low * high);
        int won = 0;
        for (int i = 0; i < FIGHTS; ++i) {
            const BattleOptions opts{.seed = static_cast<std::uint32_t>(i), .quick = true};
            won += i % 2 == 0 ? BattleSim::fight(force, enemy(size), opts).att_win
                              : !BattleSim::fight(enemy(size), force, opts).att_win;
        }
        (won * 2 > FIGHTS ? low : high) = size;
    }
    return low;
}

void print_troops() {
    std::puts("Soldiers of the column's type who match 1000 of the row's");
    std::printf("%-10s", "");
    for (const TroopType type : TROOP_TYPES) std::printf("%10s", std::string(name_of(type)).c_str());
    std::puts("");
    for (const TroopType one : TROOP_TYPES) {
        std::printf("%-10s", std::string(name_of(one)).c_str());
        for (const TroopType two : TROOP_TYPES)
            std::printf("%10.0f", worth(army({{one, 1}}, ARMY), [&](double size) {
                            return army({{two, 1}}, size);
                        }));
        std::puts("");
    }
    for (const int tier : {2, 3})
        std::printf("tier %d against tier 1: %.0f\n", tier,
                    worth(mixed(ARMY, tier), [&](double size) { return mixed(size); }));
}

double worth_of_hero(const BattleHero& hero) {
    BattleForce force = mixed(ARMY);
    force.heroes = {hero};
    return worth(force, [&](double size) { return mixed(size); });
}

void print_heroes() {
    std::puts("\nHeroes by their skill alone: at its first level, and at power 2");
    for (const Hero& row : data().heroes) {
        BattleHero hero{
            .id = row.id, .name = row.name, .skill = {row.active_skill.name, row.active_skill.effect}};
        const double first = worth_of_hero(hero);
        hero.power = 2;
        std::printf("%-10s %-10s %-12s %6.0f %6.0f\n", std::string(row.id.text()).c_str(),
                    std::string(name_of(row.rarity)).c_str(),
                    std::string(name_of(row.active_skill.effect.kind)).c_str(), first, worth_of_hero(hero));
    }
}

void print_cards() {
    std::puts("\nCards beside a hero with a burst of 1.5, whose worth is in the first line");
    BattleHero hero{.name = "Герой", .skill = {"Удар", {.kind = SkillKind::burst, .k = 1.5}}};
    std::printf("%-12s %6.0f\n", "none", worth_of_hero(hero));
    for (const SkillCard& card : data().cards) {
        std::printf("%-12s %-8s %-12s %-11s", std::string(card.id.text()).c_str(),
                    std::string(name_of(card.rarity)).c_str(), std::string(name_of(card.type)).c_str(),
                    std::string(name_of(card.effect.kind)).c_str());
        for (const int level : {1, 5}) {
            hero.cards = {battle_card(card, level)};
            std::printf(" %6.0f", worth_of_hero(hero));
        }
        std::puts("");
    }
}

void print_artifacts() {
    std::puts("\nArtifacts by what they do in battle: at level 1, and at their highest");
    for (const Artifact& row : data().artifacts) {
        BattleForce force = mixed(ARMY);
        std::printf("%-16s", std::string(row.id.text()).c_str());
        for (const int level : {1, row.max_level}) {
            force.arts = {{.name = row.name, .power = 1 + 0.1 * (level - 1), .effect = row.active.fx}};
            std::printf(" %6.0f", worth(force, [&](double size) { return mixed(size); }));
        }
        std::puts("");
    }
}

void print_camps() {
    std::puts("\nSoldiers of tier 1, 2 and 3 who match a camp's guard");
    for (const Camp& camp : data().world.camps) {
        std::printf("%-10s", std::string(camp.id.text()).c_str());
        for (const int tier : {1, 2, 3})
            std::printf(" %6.0f", worth({.groups = npc_groups(camp.army)},
                                        [&](double size) { return mixed(size, tier); }));
        std::puts("");
    }
}

void print_behemoths() {
    std::puts("\nHealth that 1000, 3000 and 10000 soldiers take from a behemoth, and how many return");
    for (const Behemoth& behemoth : data().world.behemoths) {
        std::printf("%-8s %8.0f", std::string(behemoth.id.text()).c_str(), behemoth.hp);
        for (const int tier : {1, 2, 3}) {
            std::printf("\n  tier %d", tier);
            for (const double size : {1000, 3000, 10000}) {
                BattleOptions opts{.max_t = data().game.boss_max_rounds};
                auto [force, boss] = BattleSim::boss_setup(behemoth, behemoth.hp, data().game);
                opts.boss = boss;
                const BattleResult result = BattleSim::fight(mixed(size, tier), force, opts);
                double left = 0;
                for (const BattleGroup& group : result.att) left += group.n;
                std::printf(" %9.0f %6.0f", behemoth.hp - result.def.front().n, left);
            }
        }
        std::puts("");
    }
}

}  // namespace

int main() {
    try {
        use_data(Data::load("data"));
    } catch (const std::runtime_error& error) {
        std::fprintf(stderr, "%s\n", error.what());
        return 1;
    }
    print_troops();
    print_heroes();
    print_cards();
    print_artifacts();
    print_camps();
    print_behemoths();
}
