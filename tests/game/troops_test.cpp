/*
 * Checks which tiers can be trained, how large a batch may be, and what it costs in resources and
 * time. tier_block and train_block answer with the reason for a refusal, or with an empty text
 * when nothing stands in the way. The tests change levels, research and the city's own tables step
 * by step and watch the answer change.
 */
#include "game/city/troops.h"

#include <gtest/gtest.h>

#include "city.h"

TEST(Troops, tiers_open_with_the_building_and_the_research) {
    City city;
    GameState& state = city.state;
    const auto& levels = data().game.tier_unlock_level;
    const auto why = [&](int tier) { return rules::tier_block(state, TroopType::infantry, tier); };
    EXPECT_EQ(rules::tiers_available(state, TroopType::infantry), std::vector{1});
    EXPECT_EQ(why(1), "");
    EXPECT_EQ(why(3), "Ярус III — с уровня " + std::to_string(levels.at(3)) + " здания «Казармы»");
    // The building is high enough now, so the research is named next. Its level 1 is enough for
    // tier II, while tier III needs level 2.
    state.buildings["barracks"] = levels.at(3);
    state.research["veterans"] = 1;
    EXPECT_EQ(why(3), "Ярус III — нужно исследование «" + data().research.list.at("veterans"_id).name +
                          "» 2 ур. в академии");
    EXPECT_EQ(rules::train_block(state, TroopType::infantry, 3, 1), "Ярус закрыт");
    EXPECT_EQ(rules::tiers_available(state, TroopType::infantry), (std::vector{1, 2}));
    state.research["veterans"] = 2;
    EXPECT_EQ(rules::tiers_available(state, TroopType::infantry), (std::vector{1, 2, 3}));

    state.buildings[rules::troop_building(TroopType::siege)] = 10;
    // Siege troops wait for the town hall as well: even with their own building at level 10 not
    // one tier is open.
    EXPECT_EQ(rules::tiers_available(state, TroopType::siege), std::vector<int>{});
    EXPECT_EQ(rules::tier_block(state, TroopType::siege, 2), "Ярус II пока закрыт");
    state.buildings["town_hall"] = data().game.siege_unlock_town_hall;
    EXPECT_EQ(rules::tier_block(state, TroopType::siege, 2), "");
}

TEST(Troops, one_batch_at_a_time) {
    City city;
    GameState& state = city.state;
    // 20 and 10 for the one level of the barracks make 30, so 31 is one too many.
    city.tables.game.train_batch_base = 20;
    city.tables.game.train_batch_per_level = 10;
    const auto why = [&](int tier, int n) { return rules::train_block(state, TroopType::infantry, tier, n); };
    EXPECT_EQ(why(1, 0), "Выберите число бойцов");
    EXPECT_EQ(why(0, 5), "Ярус закрыт");
    EXPECT_EQ(why(4, 5), "Ярус закрыт");
    EXPECT_EQ(why(1, 31), "Не больше 30 за раз");
    // Empty stores give a reason only for a batch that is otherwise allowed. They are filled again
    // before training, so the refusal of a second batch can't come from a lack of resources.
    state.resources.clear();
    EXPECT_EQ(why(1, 30), "Не хватает ресурсов");
    state.resources = {{Resource::food, 1e6}, {Resource::wood, 1e6}};

    const double home = state.troops.get({TroopType::infantry, 1});
    EXPECT_TRUE(rules::start_train(state, TroopType::infantry, 1, 30));
    EXPECT_FALSE(rules::start_train(state, TroopType::infantry, 1, 1));
    EXPECT_EQ(why(1, 1), "Здание уже обучает");
    city.play(static_cast<double>(rules::train_time(state, TroopType::infantry, 1, 30)));
    EXPECT_EQ(state.troops.get({TroopType::infantry, 1}), home + 30);
    EXPECT_EQ(state.stats.get(Counter::trained), 30);
    EXPECT_EQ(city.news(),
              (std::vector<std::string>{
                  "Обучено: " + data().troop_name(TroopType::infantry, Race::humans) + " × 30", "[done]"}));
}

TEST(Troops, cost_and_time_are_rounded_up_once) {
    City city;
    TroopTier& tier = *city.tables.troops.units[TroopType::mage].tiers.begin();
    tier.cost = {{Resource::gold, 13}, {Resource::wood, 0}};
    tier.train_s = 0.3;
    city.tables.game.troop_cost_mult = 1.3;
    city.state.al_buffs[Bonus::troop_cost] = -0.5;
    city.tables.game.train_time_factor = 1;
    const Resources cost{{Resource::gold, 169}};
    // 13 × 1.3 × 20 × 0.5 is 169. Rounding the price of one mage first would make 16.9 into 17 and
    // the sum 170. Wood at 0 doesn't appear in the cost.
    EXPECT_EQ(rules::train_cost(city.state, TroopType::mage, 1, 20), cost) << "not 170";
    city.state.al_buffs[Bonus::troop_cost] = -2;
    // A discount beyond the full price ends at 0 and doesn't pay the player.
    EXPECT_EQ(rules::train_cost(city.state, TroopType::mage, 1, 20), (Resources{{Resource::gold, 0}}));
    // Ten times 0.3 s is 3 s, eleven times is 3.3 s and becomes 4. Rounding for each mage would
    // give 10 and 11.
    EXPECT_EQ(rules::train_time(city.state, TroopType::mage, 1, 10), 3);
    EXPECT_EQ(rules::train_time(city.state, TroopType::mage, 1, 11), 4);
    EXPECT_EQ(rules::train_time(city.state, TroopType::mage, 1, 1), 1);
}
