/*
 * Draws from hero chests and in the skill hall while the kingdom answers late, twice over or not
 * at all, and counts what is shown. News of one draw can come by the answer and by the new state,
 * in either order, and must appear once. The parameterised tests run the same steps for both
 * places; the test of `Draws` checks the bookkeeping without a window, and the last one follows
 * the countdown of a free chest.
 */
#include <gtest/gtest.h>

#include "content/heroes.h"
#include "game/heroes/heroes.h"
#include "screens/dev/stage.h"
#include "screens/windows/heroes/draws.h"
#include "screens/windows/heroes/list.h"
#include "tests/screens/player.h"

namespace {

/// Hero chests and skill hall: where one draws, and by what one knows what has come.
struct Place {
    // `drawn` is the beginning of a name: every visible control whose name starts with it counts
    // as one thing drawn.
    const char *tab, *button, *drawn;
};
constexpr Place PLACES[] = {{"SummonTab_heroes", "SummonOne", "SummonCard"},
                            {"SummonTab_skills", "SkillSummon1", "SkillGot"}};

/// A kingdom's player with keys and scrolls, before the chests.
class DrawnOnce : public testing::TestWithParam<Place> {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void SetUp() override {
        stage.settle();
        GameState& city = *stage.kingdom.city();
        SummonState& counts = city.daily.summon;
        // Enough of both for all draws of a test, so none fails for want of a price.
        counts.gold_keys = counts.scrolls = 50;
        counts.gold_day = counts.card_day = city.today();
        // No feast for a new one shall hide the windows.
        for (const Hero* const hero : data().race_heroes(city.race)) rules::unlock_hero(city, hero->id);
        city.touch();
        player().wait(1);
        open();
    }

    dev::Player& player() { return stage.player(); }
    void open() {
        player().windows().open(window::summon, Chest::gold);
        player().press(GetParam().tab);
    }
    void draw() { player().press(GetParam().button); }

    /// How many draws are shown, each time that this changes: "0 1 2".
    std::string watch(double seconds) {
        std::string seen = std::to_string(shown());
        for (double passed = 0; passed < seconds; passed += 0.1) {
            player().wait(0.1);
            // Adds a number only when the text doesn't end with it already, which works for counts
            // of one digit. Something shown after a second and staying gives "0 1", however often
            // it is looked at.
            if (const std::string now = std::to_string(shown()); !seen.ends_with(now)) seen += ' ' + now;
        }
        return seen;
    }

    dev::Stage stage{session_app()};

  private:
    int shown() {
        int count = 0;
        // `all()` also holds hidden controls, so being shown is checked as well.
        for (Control* const control : player().windows().screen().all())
            count += control->shown() && control->name().starts_with(GetParam().drawn);
        // A single chest has no grid.
        return count == 0 && player().seen("SummonResult") ? 1 : count;
    }
};

INSTANTIATE_TEST_SUITE_P(, DrawnOnce, testing::ValuesIn(PLACES),
                         [](const auto& place) { return std::string(place.param.button); });

TEST_P(DrawnOnce, late_early_never_or_refused) {
    struct Case {
        const char* what;
        StandIn::Manner manner;
        const char* seen;
    };
    // The cases follow one another in the same window, so a draw must clear what the former one
    // left: even "refused" starts from 0. "0 1 2" would mean that answer and state were taken for
    // two draws. The last case shows that a lost answer doesn't block the next draw.
    const Case cases[] = {{"late", {.after = 3}, "0 1"},
                          {"after the new state", {.after = 0.5, .state_first = 2}, "0 1"},
                          {"only by the new state", {.after = 0.5, .state_first = 1000}, "0 1"},
                          {"refused", {.after = 0.5, .refusal = "Нет"}, "0"},
                          {"never", {.lost = true}, "0"},
                          {"at last", {.after = 0.5}, "0 1"}};
    for (const auto& [what, manner, seen] : cases) {
        stage.kingdom.orders = manner;
        draw();
        EXPECT_EQ(watch(5), seen) << what;
    }
}

TEST_P(DrawnOnce, for_two_quick_taps) {
    for (const double state_first : {0.0, 0.6}) {
        stage.kingdom.orders = {.after = 1, .state_first = state_first};
        // Both draws are under way before the first answer, so the second adds to the first and
        // doesn't replace it.
        draw();
        draw();
        EXPECT_EQ(watch(5), "0 1 2") << state_first;
    }
    stage.kingdom.orders = {.after = 1};
    draw();
    EXPECT_EQ(watch(5), "0 1") << "the former ones have made room";
}

TEST_P(DrawnOnce, when_the_player_looks_elsewhere_meanwhile) {
    stage.kingdom.orders = {.after = 1};
    draw();
    // Compares addresses, not texts. That works because the parameters are copies of `PLACES` and
    // hold the same pointers.
    player().press(GetParam().tab == PLACES[0].tab ? PLACES[1].tab : PLACES[0].tab);
    player().wait(2);
    player().press(GetParam().tab);
    // "1" from the first look: the result came while the other tab was open and is there on
    // return.
    EXPECT_EQ(watch(2), "1");

    // The window's answers end with it: then words tell what came.
    for (const bool opens_anew : {false, true}) {
        // Lets the messages of earlier draws pass, so that the one counted below belongs to this
        // draw.
        player().wait(5);
        draw();
        player().press("close");
        // A window opened before the answer comes must not show the draw of the closed one either;
        // the message tells of it in both rounds.
        if (opens_anew) open();
        EXPECT_EQ(watch(1.5), "0") << opens_anew;
        EXPECT_EQ(player().times_read("Выпало: "), 1) << opens_anew;
        if (!opens_anew) open();
    }
}

TEST(Draws, show_the_same_thing_twice_when_it_was_drawn_twice) {
    const std::vector<CardRow> rows{{"s_steel", false}};
    Draws<CardRow> draws;
    draws.begin();
    draws.look(LastDraw<CardRow>{1, rows});
    EXPECT_EQ(draws.shown().size(), 1) << "the answer got lost";
    // The answer shows the second draw, and the state with number 2 then tells of the same one.
    // The rows are equal throughout, so only numbers and tickets can tell a repeat from a new
    // draw.
    EXPECT_TRUE(draws.answer(draws.begin(), rows));
    draws.look(LastDraw<CardRow>{2, rows});
    EXPECT_EQ(draws.shown().size(), 1);

    const int first = draws.begin(), second = draws.begin();
    // Number 4 covers both open draws but brings the rows of only one. Once both answers are in,
    // two are shown: not three, and not one because the rows are alike.
    draws.look(LastDraw<CardRow>{4, rows});
    EXPECT_FALSE(draws.answer(first, rows));
    EXPECT_TRUE(draws.answer(second, rows));
    EXPECT_EQ(draws.shown().size(), 2);
}

TEST(FreeChests, come_in_the_second_in_which_their_countdown_ends) {
    use_data(Data::load("data"));
    dev::Stage stage(session_app());
    dev::Player& player = stage.alone({"race=humans"});
    // Starts on a whole second, so that the waits below can be counted exactly against the
    // countdown.
    player.screen.clock.freeze(std::floor(player.screen.clock.now()) + 1);
    player.game().daily.summon.silver_at = player.game().now() + 4 * 3600;
    player.windows().open(window::summon, Chest::silver);
    player.press("SummonOne");
    EXPECT_TRUE(player.reads("Бесплатно через 4 ч 00 мин"));
    // 13800 seconds in long steps and 598 in short ones make 14398 of the 14400, so the chest is
    // not free yet; 3 more pass the end.
    player.wait(23 * 600, 600);
    player.wait(598, 1);
    EXPECT_FALSE(player.button("Открыть бесплатно"));
    player.wait(3, 1);
    EXPECT_TRUE(player.button("Открыть бесплатно"));
}

}  // namespace
