/*
 * Checks how soldiers, heroes, artifacts and research turn into the numbers of a battle and into
 * the power of a player. A state with one grown hero is set up first, and the rules make battle
 * groups from it whose bonuses are compared with fixed values. The last test damages a stored
 * state with unknown names and levels that are too high, loads it again and expects the same
 * strength as before.
 */
#include "game/heroes/forces.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/heroes/talents.h"

namespace {

constexpr Troop INFANTRY{TroopType::infantry, 1}, ARCHERS{TroopType::archer, 1}, MAGES{TroopType::mage, 2};

/// Эдгар, grown a little.
struct Troops : City {
    Troops() {
        state.heroes["edgar"] = {.level = 10,
                                 .skill = 3,
                                 .artifact = "oath_horn",
                                 .stars = 3,
                                 .talents = {{{"Пехота", 0}, 5}, {{"Пехота", 1}, 3}}};
        state.artifacts["oath_horn"] = 2;
        state.research["weapons"] = 2;
    }
    /// Attack, defence and health of a kind of soldiers, as bonuses.
    std::array<double, 3> bonuses(Troop troop, bool in_city = false) const {
        const BattleGroup group = rules::player_groups(state, {{troop, 7}}, "edgar", in_city).at(0);
        // Attack and defence are shares to be added, but health is a factor: a bonus of 0.17
        // appears as 1.17. The hp of a group is that of one soldier, or the 7 soldiers would show
        // up in the quotient.
        return {group.bonus_atk, group.bonus_def, group.hp / data().troop_tier(troop.type, troop.tier).hp};
    }
};

void expect_near(const std::array<double, 3>& values, const std::array<double, 3>& expected) {
    for (std::size_t i = 0; i < values.size(); ++i) EXPECT_NEAR(values.at(i), expected.at(i), 1e-9) << i;
}

}  // namespace

TEST(Forces, take_their_strength_from_their_hero) {
    Troops troops;
    expect_near(troops.bonuses(INFANTRY), {0.366, 0.14, 1.17});
    // Hero and research are the same as for the infantry, so the gaps of 0.24, 0.14 and 0.15 are
    // what depends on the kind of soldiers.
    expect_near(troops.bonuses(ARCHERS), {0.126, 0, 1.02});
    EXPECT_NEAR(rules::skill_power(troops.state, "edgar"), 1.43, 1e-9);
    troops.state.buildings["wall"] = 5;
    // With the wall at 5 and the troops in the city, defence alone rises, from 0.14 to 0.24.
    expect_near(troops.bonuses(INFANTRY, true), {0.366, 0.24, 1.17});
    // Two stacks yield one group, as 0.6 of a soldier forms none. An unknown hero does not keep
    // the rest from being grouped.
    EXPECT_EQ(rules::player_groups(troops.state, {{INFANTRY, 0.6}, {MAGES, 3}}, "nobody", false).size(), 1U);
}

TEST(Forces, bring_their_heroes_along) {
    Troops troops;
    troops.state.heroes["rowena"] = {
        .level = 5, .artifact = "dawn_blade", .stars = 1, .cards = {{"", "s_steel"}}};
    troops.state.skills["s_steel"] = {2, 0};
    BattleForce force;
    rules::add_squad(troops.state, force, {{INFANTRY, 5}, {MAGES, 6}}, "edgar", "rowena", 100, "m3");
    ASSERT_EQ(force.groups.size(), 2U);
    EXPECT_EQ(force.groups.back().squad, 100);
    EXPECT_EQ(force.groups.back().march, "m3"_id);
    EXPECT_EQ(force.groups.back().pierce, 0.3);
    ASSERT_EQ(force.heroes.size(), 2U);
    EXPECT_FALSE(force.heroes.front().second);
    EXPECT_TRUE(force.heroes.back().second);
    // Rowena has two card slots, and the empty one is left out.
    EXPECT_EQ(force.heroes.back().cards.size(), 1U);
    ASSERT_EQ(force.arts.size(), 1U) << "a second hero's artifact stays at home";
    EXPECT_NEAR(force.arts.front().power, 1.1, 1e-12);
    // A squad without troops or a known hero leaves the force as it was, so the two heroes from
    // the first call remain.
    rules::add_squad(troops.state, force, {}, {}, "nobody", 0, "m4");
    EXPECT_EQ(force.heroes.size(), 2U);
}

TEST(Forces, have_a_power) {
    City city;
    GameState& state = city.state;
    state.heroes.clear();
    state.troops.clear();
    // Levels are set to 0 so that the 560 below come from the town hall and the farm alone.
    for (auto& [key, level] : state.buildings) level = 0;
    state.buildings["town_hall"] = 5;
    state.buildings["farm"] = 1;
    EXPECT_EQ(rules::power(state), 560);
    state.wounded = {{MAGES, 2.5}};                                          // 7.5
    state.marches = {{.id = "m1", .troops = {{{TroopType::siege, 3}, 1}}}};  // 5
    state.heroes = {{"edgar", {.level = 4}}};                                // 120
    state.artifacts = {{"dawn_blade", 3}};                                   // 300
    state.research = {{"armor", 2}};                                         // 200
    // The parts add up to 632.5 and the half is dropped. Wounded and marching soldiers count
    // although none are at home.
    EXPECT_EQ(rules::power(state), 560 + 632);
}

TEST(Forces, are_not_disturbed_by_what_has_left_the_tables) {
    Troops troops;
    const auto plain = troops.bonuses(INFANTRY);
    const int power = rules::power(troops.state);
    std::string text = state_text(troops.state, Form::store);
    // Inserts text right behind the first place where `before` stands. The ASSERT leaves just this
    // lambda, which therefore has to return void.
    const auto put = [&](std::string_view before, std::string_view more) {
        const std::size_t at = text.find(before);
        ASSERT_NE(at, text.npos) << before;
        text.insert(at + before.size(), more);
    };
    put(R"("talents":{)", R"("Пехота:12":3,"Ловкость:0":9,"Пехота:3":-7,)");
    put(R"("heroes":{)", R"("ghost":{"level":900,"star":3,"artifact":"ghost"},)");
    put(R"("artifacts":{)", R"("ghost":9,)");
    // This completes "stats" with an empty object, adds the skills and then writes the key again
    // for the old value, so the text remains valid JSON.
    put(R"("stats":)", R"({},"skills":{"ghost":[7,1]},"stats":)");
    ASSERT_EQ(apply_state(troops.state, text, Form::store), std::nullopt);
    expect_near(troops.bonuses(INFANTRY), plain);
    EXPECT_EQ(rules::power(troops.state), power);
    BattleForce force;
    rules::hero_opts(troops.state, "ghost", force);
    EXPECT_TRUE(force.heroes.empty());

    HeroRecord& edgar = troops.state.heroes["edgar"];
    const auto grown = [&](HeroRecord record) {
        edgar = std::move(record);
        edgar.cards = {{"", "s_steel", "ghost"}};
        // Emptying the force within the call matters: otherwise front() would still be the hero of
        // an earlier call.
        rules::hero_opts(troops.state, "edgar", force = {});
        return std::tuple(force.heroes.front(), troops.bonuses(INFANTRY), rules::power(troops.state));
    };
    troops.state.skills["s_steel"] = {5, 0};
    const auto top = grown({.level = 40, .skill = 5, .stars = 6, .talents = {{{"Пехота", 0}, 5}}});
    troops.state.skills["s_steel"] = {9, 0};
    // Level, skill, stars, talent and card all exceed those of `top`, and yet hero, bonuses and
    // power must be equal to it.
    EXPECT_EQ(grown({.level = 99, .skill = 9, .stars = 9, .talents = {{{"Пехота", 0}, 8}}}), top)
        << "levels beyond the last do nothing";
}
