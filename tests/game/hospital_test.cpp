#include "game/city/hospital.h"

#include <gtest/gtest.h>

#include "city.h"
#include "game/city/resources.h"
#include "game/city/troops.h"

namespace {

constexpr Troop INFANTRY{TroopType::infantry, 1}, ARCHER{TroopType::archer, 2};

/// A hospital of 100 beds whose healing costs 10 food for each soldier, in a city that is no newcomer's.
struct Hospital : City {
    Hospital() {
        tables.game.hospital_base = 60;
        tables.game.hospital_per_level = 40;
        tables.game.heal_cost_share = 0.5;
        tables.game.heal_s_per_unit = 2;
        tables.game.troop_cost_mult = 1;
        tables.game.rookie = {.th_max = 0, .hours = 0};
        for (const TroopType type : TROOP_TYPES)
            for (TroopTier& tier : tables.troops.units[type].tiers) tier.cost = {{Resource::food, 20}};
        state.buildings["hospital"] = 1;
        state.troops.clear();
    }
};

}  // namespace

TEST(Hospital, no_bed_and_no_soldier_is_lost_to_rounding) {
    Hospital city;
    GameState& state = city.state;
    city.tables.game.hospital_base = 660;
    city.research("medicine").per_level = 0.05;
    state.research["medicine"] = 3;
    EXPECT_EQ(rules::hospital_capacity(state), 805);
    state.wounded = {{INFANTRY, 49}};
    state.resources = {{Resource::food, 10}};
    EXPECT_EQ(rules::heal_part(state), (Army{{INFANTRY, 1}}));
}

TEST(Hospital, losses_are_split_by_the_kind_of_fight) {
    Hospital city;
    city.tables.game.loss.light_share = 0.1;
    city.tables.game.loss.kill_share[LossKind::field] = 0;
    city.tables.game.loss.kill_share[LossKind::assault] = 0.5;
    const Army lost{{INFANTRY, 99.6}, {ARCHER, 0.4}};

    const LossSplit field = rules::loss_split(lost, LossKind::field);
    EXPECT_EQ(field.light, (Army{{INFANTRY, 10}}));
    EXPECT_EQ(field.heavy, (Army{{INFANTRY, 90}}));
    EXPECT_EQ(field.dead_rule, Army{});
    EXPECT_EQ(field.wounded, (Army{{INFANTRY, 90}}));

    EXPECT_EQ(rules::loss_split(lost, LossKind::assault, 0.2).dead_rule, (Army{{INFANTRY, 36}}));
    EXPECT_EQ(rules::loss_split(lost, LossKind::assault, 1.5).dead_rule, (Army{{INFANTRY, 2}}))
        << "no hero saves more than 95 %";
}

TEST(Hospital, who_finds_no_bed_dies_or_goes_home) {
    Hospital city;
    GameState& state = city.state;
    state.wounded = {{INFANTRY, 30}};
    state.heal_queue = {{0, 1'900'000'000}, {{ARCHER, 20}}};
    const Army hurt{{ARCHER, 40}, {INFANTRY, 25}};
    EXPECT_EQ(rules::add_wounded(state, hurt, LossKind::field), (Army{{INFANTRY, 15}}));
    EXPECT_EQ(state.wounded, (Army{{INFANTRY, 40}, {ARCHER, 40}}));
    EXPECT_EQ(rules::add_wounded(state, {{INFANTRY, 7}}, LossKind::pve), Army{});
    EXPECT_EQ(state.troops, (Army{{INFANTRY, 7}}));
    EXPECT_EQ(state.last_back_city, (Army{{INFANTRY, 7}}));
    state.buildings["hospital"] = 0;
    city.tables.game.rookie.hours = 1;
    EXPECT_EQ(rules::add_wounded(state, {{ARCHER, 5}}, LossKind::field), Army{}) << "a newcomer's go home";
    EXPECT_EQ(state.last_back_city, (Army{{ARCHER, 5}}));
    city.wait(3600);
    EXPECT_EQ(rules::add_wounded(state, {{ARCHER, 5}}, LossKind::field), (Army{{ARCHER, 5}}));
}

TEST(Hospital, heals_the_share_that_can_be_paid) {
    Hospital city;
    GameState& state = city.state;
    state.wounded = {{INFANTRY, 41}, {ARCHER, 20}};
    state.resources = {{Resource::food, 305}};
    EXPECT_EQ(rules::heal_cost(state, state.wounded), (Resources{{Resource::food, 610}}));
    ASSERT_TRUE(rules::start_heal(state));
    EXPECT_EQ(state.heal_queue.troops, (Army{{INFANTRY, 20}, {ARCHER, 10}}));
    EXPECT_EQ(state.wounded, (Army{{INFANTRY, 21}, {ARCHER, 10}}));
    EXPECT_EQ(state.resources.get(Resource::food), 5);
    EXPECT_FALSE(rules::start_heal(state)) << "one batch at a time";
    city.play(60);
    EXPECT_EQ(state.troops, (Army{{INFANTRY, 20}, {ARCHER, 10}}));
    EXPECT_EQ(state.stats.get(Counter::healed), 30);
    EXPECT_EQ(city.news(), std::vector<std::string>{"Госпиталь: вылечено 30"});
    EXPECT_FALSE(rules::start_heal(state)) << "5 food heal nobody";
}

// Costs are rounded up for each kind, so the share alone can promise more than the stock pays for.
TEST(Hospital, never_heals_on_credit) {
    Hospital city;
    GameState& state = city.state;
    city.tables.game.heal_cost_share = 0.03;
    for (int food = 0; food < 40; ++food) {
        state.wounded = {{INFANTRY, 17}, {ARCHER, 9}, {{TroopType::mage, 3}, 1}};
        state.resources = {{Resource::food, food - 0.5}};
        state.heal_queue = {};
        rules::start_heal(state);
        EXPECT_GE(state.resources.get(Resource::food), -0.5);
        for (const auto& [troop, count] : state.heal_queue.troops) EXPECT_GT(count, 0);
    }
}

// What is too dear is left to those who need it, not taken from everybody.
TEST(Hospital, leaves_out_only_who_uses_what_is_short) {
    constexpr Troop FLYER{TroopType::flying, 1};
    Hospital city;
    GameState& state = city.state;
    city.tables.game.heal_cost_share = 0.3;
    for (TroopTier& tier : city.tables.troops.units[TroopType::flying].tiers)
        tier.cost = {{Resource::gold, 16}};
    state.wounded = {{INFANTRY, 5000}, {FLYER, 100}};
    state.resources[Resource::gold] = 4.85;
    EXPECT_EQ(rules::heal_part(state), (Army{{INFANTRY, 50}}));
}
