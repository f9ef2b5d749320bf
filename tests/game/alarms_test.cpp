/*
 * Checks what a player is told of an army marching on his city, and when. The fixture sets one
 * foreign march against the player's own city, and the tests vary the watchtower, the time and the
 * march itself.
 */
#include "game/defence/alarms.h"

#include <gtest/gtest.h>

#include "city.h"

namespace {

class Alarms : public testing::Test {
  protected:
    Alarms() {
        city.state.mode = GameState::Mode::predicting;
        city.state.uid = "u7";
        attack.target = "p_u7";
        // A minute is just within sight in a new city: one second more hides the army, as the
        // second test shows.
        attack.arrive = city.state.now() + 60;
    }
    // The level stays set in the city after the call.
    std::string text(int watchtower) {
        city.state.buildings["watchtower"] = watchtower;
        return rules::alarm_text(city.state, attack);
    }

    City city;
    OtherMarch attack{.name = "Рагнар", .hero = "Зугра", .tag = "ВОЛК", .count = 1234};
};

TEST_F(Alarms, tell_as_much_as_the_watchtower_sees) {
    EXPECT_EQ(text(0), "Отряд идёт на ваш город — через 1:00");
    EXPECT_EQ(text(1), "Отряд [ВОЛК] Рагнар идёт на ваш город — через 1:00");
    // Level 3 gives only a rounded number, 1200 for 1234; level 7 gives the exact one and the
    // hero.
    EXPECT_EQ(text(3), "Отряд [ВОЛК] Рагнар идёт на ваш город · около 1200 бойцов — через 1:00");
    EXPECT_EQ(text(7), "Отряд [ВОЛК] Рагнар идёт на ваш город · 1234 бойцов · герой Зугра — через 1:00");
    attack.kind = MarchKind::scout;
    EXPECT_EQ(text(3), "Разведчики [ВОЛК] Рагнар идут на ваш город — через 1:00");
    EXPECT_EQ(rules::threat(city.state, attack).text(), "Разведчики [ВОЛК] Рагнар");
}

TEST_F(Alarms, wait_until_the_watchtower_sees_an_army) {
    // Reads the state and attack anew at each call, so changes to either count at once.
    const auto hostile = [&] { return rules::hostile_marches(city.state, {&attack, 1}).size(); };
    EXPECT_EQ(hostile(), 1u);
    ++attack.arrive;
    EXPECT_EQ(hostile(), 0u);
    city.wait(1);
    EXPECT_EQ(hostile(), 1u);
    attack.phase = MarchPhase::back;
    EXPECT_EQ(hostile(), 0u);
}

}  // namespace
