/*
 * Checks the ready-made controls of the kit: how they answer to taps, which sizes and texts they
 * get, and how they look. Controls are mostly added to the layer of a fresh KitStage, then tapped
 * or painted alone into a small picture whose pixels are compared. Colours and positions in the
 * tests therefore depend on the client's theme.
 */
#include <gtest/gtest.h>

#include "content/data.h"
#include "kit/ui.h"
#include "tests/kit/kit_stage.h"

namespace {

/// The amounts of a cost row, with a "!" where the player is short of it.
std::string told(Control& row) {
    std::string text;
    for (Label* const label : row.all<Label>())
        text += (text.empty() ? "" : " ") + label->text() + (label->look().colour == UI::RED ? "!" : "");
    return text;
}

}  // namespace

TEST(Buttons, a_disabled_one_keeps_its_reason) {
    KitStage stage;
    int pressed = 0;
    Button& button = stage.layer.add(UI::gold_button("Строить", [&] { ++pressed; }));
    // A reason switches the button off and an empty one switches it on again, so callers need no
    // separate call for that.
    UI::why(button, "Нет связи с королевством.");
    stage.tap_middle(button);
    EXPECT_EQ(pressed, 0);
    EXPECT_EQ(button.reason(), "Нет связи с королевством.");

    UI::why(button, "");
    stage.tap_middle(button);
    EXPECT_EQ(pressed, 1);
    EXPECT_EQ(button.reason(), "");
}

TEST(Buttons, give_way_under_the_finger_and_come_back) {
    KitStage stage;
    Button& button = stage.layer.add(UI::button("Назад", {}, 24, 200));
    stage.controls.handle(InputEvent::press(button.on_canvas().center()));
    stage.frame(0.06);
    EXPECT_NEAR(button.item().scale().x, 0.93, 1e-6);
    // No release was sent: the button comes back by itself as time passes.
    for (int i = 0; i < 10; ++i) stage.frame();
    EXPECT_NEAR(button.item().scale().x, 1, 1e-6);

    // This button hangs on no stage, so the pulse must leave its scale at exactly 1.
    const auto alone = UI::button("Назад", {});
    UI::press_pulse(*alone);
    stage.frame(0.06);
    EXPECT_EQ(alone->item().scale().x, 1) << "nobody sees it";
}

TEST(Buttons, a_round_one_is_pressed_only_in_its_circle) {
    KitStage stage;
    int pressed = 0;
    auto& button = stage.layer.add<RoundButton>();
    // The sides are left, top, right and bottom, so the circle has its centre at (150, 140) and a
    // radius of 40. The first tap is 36 away from the centre. The others are 44 or more away,
    // though still within the rectangle.
    button.place(Control::TOP_LEFT, {100, 100, 200, 180});
    button.on_press = [&] { ++pressed; };
    stage.tap({114, 140});
    EXPECT_EQ(pressed, 1);
    for (const Vec2 outside : {Vec2{106, 140}, Vec2{115, 105}, Vec2{195, 175}}) stage.tap(outside);
    EXPECT_EQ(pressed, 1);
}

TEST(Labels, stand_at_half_the_height_of_their_row) {
    KitStage stage;
    // The spacer makes the row 100 high, so the label's centre belongs at 50.
    Row& row = stage.layer.add(UI::hbox({UI::spacer(10, 100), UI::label("Пехота")}));
    EXPECT_NEAR(row.children()[1]->rect().center().y, 50, 1);
}

TEST(Bars, have_a_range_even_without_any) {
    // With a maximum of 0 the filled share would be 0 / 0, so the bar takes 1 instead.
    const auto bar = UI::bar(0, 0);
    EXPECT_EQ(bar->max_value(), 1);
    EXPECT_EQ(bar->value(), 0);
}

TEST(Bars, stay_within_their_round_ends_when_they_are_nearly_empty) {
    KitStage stage;
    // The ends have a radius of 10, so these fillings of 1, 3 and 8 pixels are narrower than one
    // end. They must follow its curve: green at half the height, but not near the corners.
    for (const double value : {1, 3, 8}) {
        Control& bar = stage.layer.add(UI::bar(value, 100, 100, 20, GREEN));
        const Picture seen = stage.seen(bar, 100, 20);
        EXPECT_GT(seen.at(0, 10).g, 90) << value;
        EXPECT_LT(seen.at(0, 1).g, 90) << value;
        EXPECT_LT(seen.at(0, 18).g, 90) << value;
    }
}

TEST(Buttons, give_the_golden_letters_back) {
    KitStage stage;
    Button& tab = stage.layer.add(UI::button("Герои", {}));
    // The whole picture is kept, so anything the golden look leaves behind shows up in the last
    // comparison.
    const Picture before = stage.seen(tab, 150, 60);
    UI::style_button(tab, "gold");
    EXPECT_NE(stage.seen(tab, 150, 60), before);
    UI::style_button(tab, "blue");
    EXPECT_EQ(stage.seen(tab, 150, 60), before);
}

TEST(Rows, leave_out_what_is_not_there) {
    // A null control is skipped, whatever its pointer type, so callers can leave out a part
    // without an if.
    EXPECT_EQ(UI::hbox({UI::spacer(), nullptr, std::unique_ptr<Label>()})->children().size(), 1);
}

TEST(Cards, hang_their_shadow_below_their_room) {
    KitStage stage;
    Panel& card = stage.layer.add(UI::card(UI::spacer(100, 60)));
    EXPECT_EQ(card.size(), (Vec2{124, 74.4}));
    // Row 76 lies below the card's height of 74.4: the shadow takes no room in the layout and may
    // reach over what follows.
    EXPECT_GT(stage.seen(card, 124, 80).at(62, 76).a, 60);
}

TEST(MenuButtons, count_up_to_99) {
    const auto button = UI::menu_button("heroes", "Герои", {});
    // A number above 99 is shown as 99, without a sign that there are more.
    const struct {
        int n;
        bool shown;
        const char* text;
    } cases[] = {{7, true, "7"}, {99, true, "99"}, {250, true, "99"}};
    EXPECT_FALSE(button->dot().visible());
    for (const auto& [n, shown, text] : cases) {
        UI::set_badge(*button, n);
        EXPECT_EQ(button->dot().visible(), shown);
        EXPECT_EQ(button->dot_label().text(), text);
    }
    UI::set_badge(*button, 0);
    EXPECT_FALSE(button->dot().visible());
}

TEST(Costs, tell_what_the_player_lacks) {
    KitStage stage;
    const struct {
        // A tiny lack is forgiven: 99.995 is enough for 100, but 99.98 is not. A cost of 0 gets no
        // label. Gold is given first in the third case, yet wood is shown first, so the order of
        // the call doesn't count.
        Resources cost, stock;
        const char* wanted;
    } cases[] = {
        {{{Resource::food, 100}}, {{Resource::food, 99.995}}, "100"},
        {{{Resource::food, 100}}, {{Resource::food, 99.98}}, "100!"},
        {{{Resource::gold, 50}, {Resource::wood, 12'000}}, {{Resource::gold, 50}}, "12 000! 50"},
        {{{Resource::wood, 0}, {Resource::gold, 50}}, {{Resource::gold, 60}}, "50"},
        {{{Resource::wood, 0}}, {}, ""},
    };
    for (const auto& [cost, stock, wanted] : cases)
        EXPECT_EQ(told(stage.layer.add(UI::cost_row(cost, stock))), wanted);
}

TEST(Avatars, show_their_level_above_the_frame) {
    KitStage stage;
    Control& avatar = stage.layer.add(UI::avatar("", "bronze", 130, 24));
    EXPECT_EQ(avatar.size(), (Vec2{130, 130}));
    const Label* const level = avatar.all<Label>().at(0);
    EXPECT_EQ(level->text(), "24");
    // The last child is painted last, so the frame can't hide the number.
    EXPECT_EQ(avatar.children().back().get(), level);
    EXPECT_TRUE(near(stage.seen(avatar, 130, 130).at(18, 18), Colour::hex("e0a060").pixel())) << "a stud";
}

TEST(Phases, each_has_its_sign) {
    const auto picture = [](const char* phase) {
        Item item;
        UI::phase_glyph(item, {10, 10}, phase);
        return drawn(item, 20, 20);
    };
    EXPECT_EQ(picture("srv"), picture("out"));
    EXPECT_EQ(picture("fight"), picture("fight_join"));
    // An unknown or silent phase must leave the picture empty, which is what the loop below rules
    // out for the others.
    EXPECT_EQ(picture("resting"), Picture(20, 20));
    const Picture right = picture("out"), left = picture("back");
    // The middle is at x = 10, so a pixel at 13 tells an arrow to the right from one to the left.
    EXPECT_GT(right.at(13, 7).a, left.at(13, 7).a);
    for (const char* const phase : {"fight", "work", "idle", "garrison", "rally"})
        EXPECT_NE(picture(phase), Picture(20, 20)) << phase;
}
