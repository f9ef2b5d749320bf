#include <gtest/gtest.h>

#include "engine/frames.h"
#include "game/progress/guidance.h"
#include "screens/dev/stage.h"
#include "screens/hud/guide_drawing.h"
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

    int tips = 0;  ///< that he has read

    std::size_t claimed() { return game().quest_claimed.size(); }

    /// Whatever is most in his face: a splash, a window, the arrow. Otherwise he waits.
    void go_on() {
        if (sees_splash()) return tap(app.canvas.size() / 2);
        if (windows().is_open()) return use_window();
        wait(0.5);  // to read
        const std::optional<Vec2> arrow = screen.hud_parts().arrow_at();
        if (!arrow || is_army_busy()) return wait(20, 1);
        const Rect plaque = seen("quest_box")->on_canvas();
        const bool at_plaque = arrow->distance({plaque.right, plaque.center().y}) < 20;
        if (at_plaque) return tap(plaque.center()), wait(0.7);
        expect_free_sight(*arrow);
        follow(*arrow);
    }

  private:
    /// Neither the arrow nor the HUD covers what he is told, or what he is to tap.
    void expect_free_sight(Vec2 arrow) {
        const std::optional<Rect> tip = screen.hud_parts().tip_at();
        const Rect pointer = guide_drawing::arrow_area(arrow);
        const Vec2 size = app.canvas.size();
        const auto is_on_screen = [size](const Rect& r) {
            return r.left >= 0 && r.top >= 0 && r.right <= size.x && r.bottom <= size.y;
        };
        EXPECT_TRUE(is_on_screen(pointer)) << "the arrow leaves the screen";
        for (const Control* const part : screen.parts().hud.parts())
            EXPECT_FALSE(part->on_canvas().overlaps(pointer)) << part->name() << " lies on the arrow";
        if (!tip) return;
        ++tips;
        EXPECT_TRUE(is_on_screen(*tip));
        EXPECT_FALSE(tip->overlaps(pointer)) << "the arrow lies on the tip";
        const auto guide = screen.hud_parts().in_city();
        const auto name = guide ? city().name_place(guide->building) : std::nullopt;
        EXPECT_FALSE(name && tip->overlaps(*name)) << "the tip lies on the name of its building";
        for (const Control* const part : screen.parts().hud.parts())
            EXPECT_FALSE(part->on_canvas().overlaps(*tip)) << part->name() << " lies on the tip";
    }

    /// A tap into the middle of the ring does what the task is about.
    void follow(Vec2 arrow) {
        const QuestTask task = *rules::current_quest(game());
        const double collected = game().stats.get(Counter::collect);
        tap(arrow);
        if (task.type == TaskType::collect && !windows().is_open()) {
            EXPECT_GT(game().stats.get(Counter::collect), collected);
        } else if (task.type == TaskType::defeat_camp) {
            EXPECT_TRUE(windows().shows(window::object));
        } else {
            EXPECT_TRUE(windows().shows(window::building)) << task.text;
            const bool names_it = task.type == TaskType::building;
            EXPECT_TRUE(!names_it || windows().title() == data().building_name(task.key, game().race));
        }
        wait(0.7);
    }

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

class FirstTasks : public testing::TestWithParam<std::tuple<Race, Vec2>> {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void SetUp() override { resize(std::get<Vec2>(GetParam())); }
    void TearDown() override { resize({800, 450}); }
    static void resize(Vec2 size) {
        session_app().window.resize(static_cast<int>(size.x), static_cast<int>(size.y));
    }
    SaveFolder folder;
};

TEST_P(FirstTasks, are_done_by_following_the_arrow) {
    const Race race = std::get<Race>(GetParam());
    Newcomer player(folder.save(), race);
    // Some come with empty stores, others find bubbles over their farms.
    const bool has_stores = std::get<Vec2>(GetParam()).x > 800;
    if (has_stores)
        for (auto& [building, second] : player.game().collected_at) second -= 3600;
    EXPECT_TRUE(player.reads("коснитесь, чтобы продолжить"));
    for (int line = 0; line < 3; ++line) {
        EXPECT_FALSE(player.reads(first_hint(race)));
        player.tap({800, 300});
    }
    EXPECT_TRUE(player.reads(first_hint(race)));

    // One of them goes on from the city to a camp on the map, and back to build.
    const std::size_t tasks = race == Race::humans ? 7 : 3;
    constexpr int ENOUGH = 150;
    int steps = 0;
    while (player.claimed() < tasks && ++steps < ENOUGH) player.go_on();
    EXPECT_LT(steps, ENOUGH) << "he is lost at " << rules::current_quest(player.game())->text;
    EXPECT_GE(player.tips, has_stores ? 3 : 2);
}

INSTANTIATE_TEST_SUITE_P(EachPeople, FirstTasks,
                         testing::Combine(testing::ValuesIn(RACE_KEYS),
                                          testing::Values(Vec2{800, 450}, Vec2{1000, 450})),
                         [](const auto& info) {
                             const bool is_wide = std::get<Vec2>(info.param).x > 800;
                             return std::string(name_of(std::get<Race>(info.param))) +
                                    (is_wide ? "_wide" : "");
                         });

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
