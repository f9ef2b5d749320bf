#include <gtest/gtest.h>

#include "base/format.h"
#include "engine/text_field.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/windows/city/list.h"
#include "tests/screens/player.h"

namespace {

using Kind = InputEvent::Kind;

int fills = 0;

void list_window(Body& body) {
    ++fills;
    body.set_title("Список");
    int& chosen = body.keep("chosen", -1);
    body.add<TextField>().set_name("search");
    for (int i = 0; i < 40; ++i)
        body.add(UI::button("Строка", [&chosen, i] { chosen = i; })).set_name("row" + std::to_string(i));
    body.pin(UI::label([&chosen] { return std::to_string(chosen); })).set_name("chosen");
}
constexpr WindowKind LIST{"list", &list_window};

void countdown_window(Body& body, double end) {
    ++fills;
    body.add(body.countdown("осталось ", end)).set_name("left");
}
constexpr WindowKind COUNTDOWN{"countdown", &countdown_window};

constexpr TroopType WARRIORS = TroopType::infantry;

void training_window(Body& body) {
    GameState& game = body.game;
    body.set_title("Казармы");
    if (const TrainEntry* const work = rules::train_entry(game, "barracks"))
        body.add(body.countdown("Обучение: ", static_cast<double>(work->end)));

    int& count = body.keep("count", 10);
    const auto batch = [&](auto rule) {
        return [&game, &count, rule] { return rule(game, WARRIORS, 1, count); };
    };
    body.add(UI::slider(count, 1, 50)).set_name("count");
    body.add(UI::label([&count] { return text::filled("Воинов: %d", count); }));
    body.add(UI::cost_row(batch(rules::train_cost), game.resources));
    body.add(UI::why(UI::gold_button("Обучить", batch(action::start_train)), batch(rules::train_block)));
}
constexpr WindowKind TRAINING{"training", &training_window};

class Windows : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }
    void SetUp() override { fills = 0; }

    Vec2 middle_of(std::string_view name) { return player.seen(name)->on_canvas().center(); }
    std::string text_of(std::string_view name) { return player.seen<Label>(name)->text(); }

    SaveFolder folder;
    Player player{folder.save()};
    WindowLayer& windows = player.windows();
};

TEST_F(Windows, follow_the_state_but_never_under_a_finger) {
    windows.open(LIST);
    player.look();
    player.game().touch();
    player.wait(0.1);
    EXPECT_EQ(fills, 2);

    for (const char* const pressed : {"row1", "chosen"}) {
        player.touch(Kind::PRESS, middle_of(pressed));
        player.game().touch();
        player.wait(1);
        EXPECT_EQ(fills, 2) << pressed;
        player.touch(Kind::RELEASE, middle_of(pressed));
        EXPECT_EQ(std::exchange(fills, 2), 3) << pressed;
    }
    EXPECT_EQ(text_of("chosen"), "1");
}

TEST_F(Windows, keep_what_was_scrolled_typed_and_chosen) {
    windows.open(LIST);
    player.wait(0.1);
    player.tap(middle_of("search"));
    session_app().controls.handle(InputEvent::typed("вода"));
    player.seen<TextField>("search")->set_caret(2);
    player.game().touch();
    player.wait(0.1);
    const TextField& field = *player.seen<TextField>("search");
    EXPECT_EQ(field.text(), "вода");
    EXPECT_EQ(field.caret(), 2);
    EXPECT_TRUE(field.has_focus());

    player.drag({800, 700}, {800, 300});
    const double y = middle_of("row9").y;
    player.tap(middle_of("row9"));
    player.game().touch();
    player.wait(0.1);
    EXPECT_EQ(middle_of("row9").y, y);
    EXPECT_EQ(text_of("chosen"), "9");
}

TEST_F(Windows, lead_back_to_where_they_were_opened) {
    windows.open(LIST);
    player.drag({800, 700}, {800, 300});
    const double y = middle_of("row9").y;
    player.tap(middle_of("row9"));
    windows.open_above(window::building, "farm");
    player.wait(0.1);
    EXPECT_EQ(player.seen("row9"), nullptr);
    player.press("close");
    EXPECT_EQ(middle_of("row9").y, y);
    EXPECT_EQ(text_of("chosen"), "9");
    player.press("close");
    EXPECT_FALSE(windows.is_open());

    windows.open(LIST);
    windows.open(window::building, "farm");
    windows.close();
    EXPECT_FALSE(windows.is_open()) << "the second one had taken the place of the first";
}

TEST_F(Windows, are_filled_once_more_when_a_countdown_ends) {
    windows.open(COUNTDOWN, player.game().sys_time() + 2);
    player.wait(1);
    EXPECT_EQ(text_of("left"), "осталось 1 с");
    EXPECT_EQ(fills, 1);
    player.wait(5);
    EXPECT_EQ(fills, 2);
}

TEST_F(Windows, drop_answers_that_come_too_late) {
    int answers = 0;
    Callback<void()> answer;
    static Callback<void()>* to = nullptr;
    static int* count = nullptr;
    to = &answer, count = &answers;
    const WindowKind asking{"asking", +[](Body& body) { *to = body.while_open([] { ++*count; }); }};
    windows.open(asking);
    answer();
    EXPECT_EQ(answers, 1);
    windows.close();
    answer();
    EXPECT_EQ(answers, 1);
}

TEST_F(Windows, show_at_once_what_was_chosen_in_them) {
    windows.open(TRAINING);
    player.wait(0.1);
    const Rect slider = player.seen("count")->on_canvas();
    player.drag(slider.center(), {slider.right, slider.center().y});
    EXPECT_TRUE(player.reads("Воинов: 50"));
    player.press_text("Обучить");
    EXPECT_TRUE(player.reads("Обучение: "));
    EXPECT_TRUE(player.reads("Воинов: 50")) << "it is filled anew";
    EXPECT_FALSE(player.button("Обучить")->enabled());
    const TrainEntry* const work = rules::train_entry(player.game(), "barracks");
    ASSERT_TRUE(work);
    EXPECT_EQ(work->count, 50);
}

TEST(window_layout, frames_grow_with_their_content) {
    for (const auto& [content, height] : {std::pair(300, 480), {500, 636}, {1000, 750}})
        EXPECT_EQ(window_layout::place({1600, 900}, content, false, {}), Rect::sized(80, 105, 1440, height));
    EXPECT_EQ(window_layout::place({1600, 900}, 100, false, Vec2{960, 200}), Rect::sized(320, 362, 960, 236));
}

}  // namespace
