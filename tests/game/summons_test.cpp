#include "game/heroes/summons.h"

#include <gtest/gtest.h>

#include "city.h"

namespace {

/// The player as he is once a stored state with this record of his summons has been read.
SummonState loaded(City& city, std::string_view record) {
    std::string text = state_text(city.state, Form::store);
    const std::size_t at = text.find(R"("summon":{)");
    EXPECT_NE(at, text.npos);
    text.replace(at, text.find('}', at) + 1 - at, record);
    EXPECT_EQ(apply_state(city.state, text, Form::store), std::nullopt);
    return city.state.daily.summon;
}

}  // namespace

TEST(Summons, start_with_the_game) {
    City city;
    const SummonState& fresh = city.state.daily.summon;
    EXPECT_EQ(fresh.silver_free, 1);
    EXPECT_EQ(fresh.silver_at, city.state.now() + 4 * 3600);
    city.wait(100);
    EXPECT_EQ(loaded(city, R"("x":0)").silver_at, city.state.now() + 4 * 3600)
        << "a player from before there were any begins now";
    const SummonState before = city.state.daily.summon;
    city.wait(100);
    EXPECT_EQ(loaded(city, R"("summon":)" + json::text(before)), before);
}

TEST(Summons, older_counts_are_understood) {
    City city;
    const SummonState old =
        loaded(city, R"("summon":{"silver_at":1800000500,"n":40,"gold_n":13,"keys_g":2})");
    EXPECT_EQ(old.gold_opened, 13);
    EXPECT_EQ(old.silver_opened, 27);
    EXPECT_EQ(old.since_epic, 3);
    EXPECT_EQ(old.silver_free, 0);
    EXPECT_EQ(old.silver_at, 1'800'000'500);
    EXPECT_EQ(old.gold_keys, 2);
}
