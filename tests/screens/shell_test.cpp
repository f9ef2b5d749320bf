#include <gtest/gtest.h>

#include <thread>

#include "engine/frames.h"
#include "kit/ui.h"
#include "screens/hud/chat_lines.h"
#include "screens/shell/quality.h"
#include "screens/shell/safe_area.h"
#include "screens/windows/city/list.h"
#include "tests/screens/player.h"

namespace {

class ShellTest : public testing::Test {
  protected:
    static void SetUpTestSuite() { use_data(Data::load("data")); }

    SaveFolder folder;
    Player player{folder.save()};
    Shell& shell = player.screen.parts();
};

TEST_F(ShellTest, a_frame_shows_one_moment) {
    player.let_time_pass();
    const auto seconds = [&] {
        const double start = player.screen.clock.now();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return player.screen.clock.now() - start;
    };
    double in_frame = -1;
    const Connection seen = frames::passed().connect([&](double) { in_frame = seconds(); });
    frames::pass(0.01);
    frames::frame_end.come();
    EXPECT_EQ(in_frame, 0) << "what ends between two looks is gone at the second";
    EXPECT_GT(seconds(), 0);
}

// Toasts.

TEST_F(ShellTest, two_toasts_are_seen_at_most_and_none_is_repeated_at_once) {
    for (const char* const text : {"раз", "два", "три", "три"}) shell.toasts.show(text);
    player.wait(0.1);
    EXPECT_FALSE(player.reads("раз"));
    EXPECT_TRUE(player.reads("два"));
    EXPECT_TRUE(player.reads("три"));
    player.wait(4);
    EXPECT_FALSE(player.reads("три"));
}

TEST_F(ShellTest, toasts_are_never_wider_than_the_screen) {
    std::string longest = "Альянс:";
    for (int i = 0; i < 30; ++i) longest += " святилище";
    shell.toasts.show(longest);
    player.wait(0.1);
    EXPECT_GE(shell.toasts.seen().left, 0);
    EXPECT_LE(shell.toasts.seen().right, 1600);
    EXPECT_GT(shell.toasts.seen().height(), 60) << "in two lines";
}

TEST_F(ShellTest, toasts_keep_still_about_what_is_told_elsewhere) {
    const Toast trained("Обучено: Воины × 5");
    shell.toasts.show(trained);
    player.wait(0.1);
    shell.toasts.hush({Toast::About::trained}, 2.5);
    EXPECT_FALSE(player.reads("Обучено"));
    player.wait(2);
    shell.toasts.show(trained);
    EXPECT_FALSE(player.reads("Обучено"));
    player.wait(1);
    shell.toasts.show(trained);
    EXPECT_TRUE(player.reads("Обучено"));

    bool open = true;
    shell.toasts.fight_is_open = [&open] { return open; };
    shell.toasts.show("Эдгар: уровень 5");
    player.wait(1);
    EXPECT_FALSE(player.reads("Эдгар"));
    open = false;
    player.wait(0.1);
    EXPECT_TRUE(player.reads("Эдгар"));
}

TEST(toast_layout, leaves_banners_and_buttons_free) {
    const Vec2 screen{1600, 900};
    EXPECT_EQ(toast_layout::below({}, screen, 50), 74);
    EXPECT_EQ(toast_layout::below({{600, 80, 1000, 140}}, screen, 50), 146);
    const auto at_window = [&](const Rect& window, const std::vector<Rect>& buttons,
                               const std::vector<Rect>& texts = {}) {
        return toast_layout::at_window(window, buttons, texts, screen, {720, 50});
    };
    EXPECT_EQ(at_window({80, 105, 1520, 585}, {}), 589);
    const Rect low{80, 105, 1520, 855};
    EXPECT_EQ(at_window(low, {}), 783);
    EXPECT_EQ(at_window(low, {{500, 740, 900, 800}}), 684);

    // Rows of buttons all the way up: only where two are missing there is room.
    std::vector<Rect> rows;
    for (double top = 0; top < 900; top += 60)
        if (top != 300 && top != 540) rows.push_back({500, top, 900, top + 40});
    EXPECT_EQ(at_window(low, rows), 544);
    EXPECT_EQ(at_window(low, rows, {{200, 520, 1400, 600}}), 304) << "a text stands in the nearer one";
}

TEST(toast_layout, lets_wide_words_begin_further_left_only_where_they_must) {
    EXPECT_EQ(toast_layout::left(1600, 720), 440);
    EXPECT_EQ(toast_layout::left(1600, 1100), 440);
    EXPECT_EQ(toast_layout::left(1600, 1300), 294);
}

// Popups and explanations.

TEST(popup_layout, stays_beside_its_point_and_on_the_screen) {
    EXPECT_EQ(popup_layout::place({1590, 880}, {324, 200}, {1600, 900}, false), (Vec2{1266, 560}));
    EXPECT_EQ(popup_layout::place({5, 5}, {324, 200}, {1600, 900}, false), (Vec2{29, 80}));
    EXPECT_EQ(popup_layout::place({800, 400}, {324, 200}, {1600, 900}, true), (Vec2{452, 300}));
}

TEST_F(ShellTest, a_popup_takes_every_tap_until_it_is_answered) {
    int answers = 0;
    const auto ask = [&] {
        shell.popup.show({.at = {300, 300},
                          .head = "Улучшить?",
                          .choices = {{"Да", [&answers] { ++answers; }, "green"}},
                          .dismiss = "Вопрос закрыт"});
        player.wait(0.1);
    };
    ask();
    player.press_text("Да");
    EXPECT_EQ(answers, 1);
    ask();
    player.tap({1200, 600});
    EXPECT_FALSE(shell.popup.shown());
    EXPECT_TRUE(player.reads("Вопрос закрыт"));
    EXPECT_FALSE(shell.windows.is_open()) << "the city has not heard the tap";
    EXPECT_EQ(answers, 1);
}

void window_with_refusals(Body& body) {
    auto refused = UI::button("Обучить", {});
    UI::why(*refused, "Казармы заняты");
    refused->set_name("refused");
    body.add(std::move(refused));
    auto lacking = UI::button("Купить", {});
    lacking->set_enabled(false);
    lacking->set_name("lacking");
    body.add(UI::hbox({UI::label("Не хватает золота", 20, UI::RED), std::move(lacking)}));
}
constexpr WindowKind REFUSING{"refusing", &window_with_refusals};

TEST_F(ShellTest, a_disabled_button_says_why) {
    player.windows().open(REFUSING);
    player.wait(0.1);
    player.press("refused");
    EXPECT_TRUE(player.reads("Казармы заняты"));
    player.press("lacking");
    EXPECT_EQ(player.times_read("Не хватает золота"), 2) << "beside the button, and as a toast";

    const Vec2 at = player.seen("refused")->on_canvas().center();
    player.wait(4);
    player.drag(at, at + Vec2{30, 0});
    EXPECT_FALSE(player.reads("Казармы заняты")) << "that was no tap";
}

// The back key.

TEST_F(ShellTest, back_closes_what_is_on_top) {
    player.windows().open(window::building, "farm");
    shell.popup.show({.at = {300, 300}, .head = "Улучшить?", .choices = {}});
    player.back();
    EXPECT_FALSE(shell.popup.shown());
    EXPECT_TRUE(shell.windows.is_open());
    player.back();
    EXPECT_FALSE(shell.windows.is_open());
    player.back();
    EXPECT_TRUE(player.reads("Нажмите «Назад» ещё раз, чтобы выйти"));
}

TEST_F(ShellTest, back_taps_a_splash) {
    Control& splash = player.app.controls.add_layer(12);
    splash.add_tag("splash");
    int taps = 0;
    splash.add<Control>().place(Control::FULL);
    splash.children().front()->on_tap = [&taps](Vec2) { ++taps; };
    player.windows().open(window::building, "farm");
    player.back();
    EXPECT_EQ(taps, 1);
    EXPECT_TRUE(shell.windows.is_open());
    splash.remove();
}

// What the device is like.

TEST(safe_area, hud_keeps_clear_of_rounded_corners) {
    const safe_area::Row row{.from = 784, .width = 774, .gaps = 4};
    const safe_area::Fit wide = safe_area::fit({2000, 900}, {}, {}, 40.5, row);
    EXPECT_EQ(wide.margins, (Sides{40.5, 20.25, 40.5, 20.25}));
    EXPECT_EQ(wide.row_gap, 6);
    const safe_area::Fit narrow = safe_area::fit({1600, 900}, {}, {}, 48, row);
    EXPECT_EQ(narrow.margins, (Sides{43, 24, 43, 24}));
    EXPECT_EQ(narrow.row_gap, 2);

    const Rect notch{0, 400, 60, 500};
    EXPECT_EQ(safe_area::fit({2000, 900}, {60, 0, 0, 0}, {&notch, 1}, 0, {}).margins, Sides());
    EXPECT_EQ(safe_area::fit({2000, 900}, {60, 0, 0, 0}, {}, 0, {}).margins, (Sides{60, 0, 0, 0}));
}

TEST(safe_area, whoever_moves_aside_for_a_hole_pushes_his_neighbours) {
    const std::vector<Rect> items{{10, 6, 140, 136},    // a portrait,
                                  {148, 18, 338, 68},   // the power beside it,
                                  {346, 18, 410, 68},   // a button with room behind it,
                                  {600, 18, 700, 68},   // and one far away
                                  {14, 400, 300, 440},  // below the hole
                                  {0, 0, 1600, 110}};   // the shade along the whole edge
    const Rect corner{20, 20, 100, 90}, right{1500, 20, 1580, 90};
    EXPECT_EQ(safe_area::shifts(items, {&corner, 1}, 1600), (std::vector<double>{98, 98, 98, 0, 0, 0}));
    const std::vector<Rect> at_right{{1300, 18, 1450, 68}, {1456, 18, 1590, 68}};
    EXPECT_EQ(safe_area::shifts(at_right, {&right, 1}, 1600), (std::vector<double>{-98, -98}));

    const std::vector<Rect> row{{10, 6, 140, 136},
                                {148, 18, 830, 68},
                                {836, 18, 1590, 68},
                                {1200, 76, 1290, 180},   // with room beside it,
                                {1296, 76, 1590, 400}};  // and who pushes it
    EXPECT_EQ(safe_area::shifts(row, {&right, 1}, 1600), (std::vector<double>{0, 0, -98, -98, -98}))
        << "nobody is pushed off the screen";
}

TEST(quality, weak_devices_get_less) {
    using Level = Quality::Level;
    EXPECT_EQ(gfx_auto(3'499'999'999, 8), Level::low);
    EXPECT_EQ(gfx_auto(3'500'000'000, 6), Level::mid);
    EXPECT_EQ(gfx_auto(0, 8), Level::mid);
    EXPECT_EQ(gfx_auto(0, 4), Level::low);
}

// Texts.

TEST(chat_lines, show_the_newest_of_both_rooms) {
    const std::vector<ChatMessage> world{{.text = "раз", .name = "a", .time = "1"},
                                         {.text = " ", .time = "3"},
                                         {.text = "мой", .time = "4", .mine = true}};
    const std::vector<ChatMessage> alliance{{.text = "пал форт", .time = "2", .system = true}};
    const auto both = chat_lines(world, alliance), none = chat_lines({}, {});
    EXPECT_EQ(both[0].text, "[Королевство] a: раз");
    EXPECT_EQ(both[1].text, "[Альянс] пал форт");
    EXPECT_EQ(both[2].text, "[Королевство] Вы: мой");
    EXPECT_EQ(none[0].text, "");
    EXPECT_EQ(none[2].text, "Чат королевства — коснитесь, чтобы написать");
    EXPECT_EQ(unread_text(99) + unread_text(100) + unread_text(0), "9999+");
}

TEST(race_select, tells_a_bonus_in_one_line) {
    EXPECT_EQ(bonus_text(Bonus::troop_cost, -0.1), "войска дешевле на 10%");
    EXPECT_EQ(bonus_text(Bonus::wood_prod, 0.125), "дерево +13%");
    EXPECT_EQ(bonus_text(Bonus::scout_radius, 2), "разведка +2 клетки");
    EXPECT_EQ(bonus_text(Bonus::hospital, 0.05), "hospital 5");
}

TEST(countdown, hours_and_minutes_count_started_minutes) {
    EXPECT_EQ(fmt_hhmm(61), "00:02");
    EXPECT_EQ(fmt_hhmm(3600), "01:00");
    EXPECT_EQ(fmt_hhmm(-5), "00:00");
}

}  // namespace
