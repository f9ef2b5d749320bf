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
    EXPECT_TRUE(life.breaches.empty()) << diary;
}

/// Armies, rallies, garrisons and carts are on their way when the kingdom moves to a larger map.
TEST(KingdomLife, grows_amid_its_play) {
    use_data(Data::load("data"));
    std::string diary;
    KingdomLife life({.seed = 11, .players = 100, .days = 1, .crashes = 1, .side = 400, .grows_to = 600},
                     [&diary](const std::string& line) { diary += line + '\n'; });
    life.play();
    EXPECT_TRUE(life.breaches.empty()) << diary;
}
