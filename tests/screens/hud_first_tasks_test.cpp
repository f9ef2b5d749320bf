#include <gtest/gtest.h>

#include "engine/frames.h"
#include "game/progress/guidance.h"
#include "screens/dev/stage.h"
#include "screens/hud/stories.h"
#include "screens/windows/list.h"
#include "tests/screens/player.h"

// Newcomers who only do what they are shown.

namespace {

class Newcomer : public dev::Player {
  public:
    Newcomer(const std::string& save, Race race)
        : dev::Player(session_app(), {.save = save, .audio = Audio::Output::NONE, .watched = false}) {
        press("choose_" + std::string(name_of(race)));
        press("play");
        wait(0.5);
    }

    std::size_t claimed() { return game().quest_claimed.size(); }

    /// Whatever is most in his face: a splash, a window, the arrow. Otherwise he waits.
    void go_on() {
        if (sees_splash()) return tap(app.canvas.size() / 2);
        if (windows().is_open()) return use_window();
        const std::optional<Vec2> arrow = screen.hud_parts().arrow_at();
        if (!arrow || is_army_busy()) return wait(20, 1);
        const Rect plaque = seen("quest_box")->on_canvas();
        const bool at_plaque = arrow->distance({plaque.right, plaque.center().y}) < 20;
        tap(at_plaque ? plaque.center() : *arrow);
        wait(0.7);
    }

  private:
    bool sees_splash() const {
        return std::ranges::any_of(app.controls.layers(), [](const Control* layer) {
            return layer->shown() && layer->has_tag("splash");
        });
    }

    bool is_army_busy() {
        return std::ranges::any_of(game().marches,
                                   [](const March& march) { return march.phase != MarchPhase::idle; });
    }

    void use_window() {
        const QuestTask* const task = rules::current_quest(game());
        if (task && task->type == TaskType::defeat_camp && seen("go")) {
            press("go");  // to the troops
            press("go");
        }
        const char* const meant = task && task->type == TaskType::collect   ? "collect"
                                  : task && task->type == TaskType::trained ? "train"
                                                                            : "upgrade";
        const auto* const button = seen<Button>(meant);
        if (button && button->enabled()) press(meant);
        if (windows().is_open()) press("close");
        wait(30, 1);
    }
};

class FirstTasks : public testing::TestWithParam<Race> {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    SaveFolder folder;
};

TEST_P(FirstTasks, are_done_by_following_the_arrow) {
    Newcomer player(folder.save(), GetParam());
    EXPECT_TRUE(player.reads("коснитесь, чтобы продолжить"));
    for (int line = 0; line < 3; ++line) {
        EXPECT_FALSE(player.reads(first_hint(GetParam())));
        player.tap({800, 300});
    }
    EXPECT_TRUE(player.reads(first_hint(GetParam())));

    // One of them goes on from the city to a camp on the map, and back to build.
    const std::size_t tasks = GetParam() == Race::humans ? 7 : 3;
    constexpr int ENOUGH = 150;
    int steps = 0;
    while (player.claimed() < tasks && ++steps < ENOUGH) player.go_on();
    EXPECT_LT(steps, ENOUGH) << "he is lost at " << rules::current_quest(player.game())->text;
}

INSTANTIATE_TEST_SUITE_P(EachPeople, FirstTasks, testing::ValuesIn(RACE_KEYS),
                         [](const auto& info) { return std::string(name_of(info.param)); });

TEST(NextThing, is_shown_in_a_kingdom_too) {
    use_data(Data::load("data"));
    dev::Stage stage(session_app());
    stage.tells_story = true;
    dev::Player& player = stage.settle(Race::dwarves);
    ASSERT_TRUE(player.seen("story"));
    EXPECT_FALSE(player.screen.hud_parts().in_city() && player.reads("сердце города"));
    player.press("skip_intro");
    player.wait(1);
    EXPECT_TRUE(player.reads(first_hint(Race::dwarves)));
    EXPECT_TRUE(player.screen.hud_parts().arrow_at());
}

/// Whatever has happened meanwhile, the plaque says what comes next.
TEST(NextThing, is_always_clear) {
    use_data(Data::load("data"));
    dev::Stage stage(session_app());
    dev::Player& player = stage.alone({"race=humans", "blv=town_hall:2"});
    GameState& game = player.game();
    const auto expect_clear = [&](const char* when) {
        SCOPED_TRACE(when);
        player.wait(1);
        player.wait(4);
        ASSERT_TRUE(player.seen("quest_box"));
        EXPECT_NE(player.seen<Label>("quest_label")->text(), "");
        EXPECT_TRUE(player.screen.hud_parts().arrow_at());
    };
    expect_clear("at once");
    player.screen.clock.freeze(player.screen.clock.now() + 86400);
    expect_clear("after a day");
    player.screen.clock.freeze(player.screen.clock.now() + 6 * 86400);
    expect_clear("after a week");
    player.press("quest_box");
    game.buildings["hospital"] = 1;
    game.wounded = {{{TroopType::infantry, 1}, 1e5}};
    game.touch();
    player.wait(1);
    EXPECT_TRUE(player.reads("Вылечи раненых"));
    player.press("quest_box");
    player.wait(1);
    EXPECT_TRUE(player.screen.hud_parts().in_city());
    EXPECT_EQ(player.screen.hud_parts().in_city()->building, "hospital"_id);
}

}  // namespace
