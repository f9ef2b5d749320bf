#include <gtest/gtest.h>

#include "content/data.h"
#include "life/kingdom_life.h"

/// Two days of war, trade and treason, while the server forgets all five times.
TEST(KingdomLife, loses_no_soldier_and_no_sack) {
    use_data(Data::load("data"));
    std::string diary;
    KingdomLife life({.seed = 7, .players = 60, .days = 2, .crashes = 5},
                     [&diary](const std::string& line) { diary += line + '\n'; });
    life.play();
    EXPECT_EQ(life.breaches, 0) << diary;
}
