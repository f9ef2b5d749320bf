#include <gtest/gtest.h>

#include "game/march/fight.h"

TEST(MarchTarget, says_where_a_march_goes) {
    for (const char* const text : {"", "k5", "p_u77", "pm:u77:m5"}) {
        MarchTarget target;
        ASSERT_FALSE(json::parse('"' + std::string(text) + '"', target)) << text;
        EXPECT_EQ(target.text(), text);
        EXPECT_EQ(target.is_march(), std::string_view(text).starts_with("pm:"));
    }
    MarchTarget target;
    EXPECT_TRUE(json::parse("\"pm:u77\"", target));
}

TEST(MarchTarget, learns_no_words_from_strangers) {
    MarchTarget target;
    EXPECT_TRUE(json::parse("\"pm:u77:never met\"", target, {.foreign = true}));
    EXPECT_TRUE(json::parse("\"never met\"", target, {.foreign = true}));
    EXPECT_FALSE(Id::known("never met"));
}

TEST(March, keeps_its_fight) {
    March march{.id = "m1", .target = {"u7", "m2"}, .cargo = {{Resource::wood, 5}}};
    march.fight = Fight{.start = 9, .joined = {"m4"}, .resume = InterruptedOrder{.target = "k3"}};
    March copy = march;
    copy.fight->start = 10;
    EXPECT_EQ(march.fight->start, 9);
    EXPECT_NE(march, copy);

    March loaded;
    ASSERT_FALSE(json::parse(json::text(march), loaded));
    EXPECT_EQ(loaded, march);
}
