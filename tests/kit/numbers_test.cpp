/*
 * Drives the number controls, folds and tables of the kit on a stage without a screen. Input goes
 * in as events, presses or typed text, then frames pass, and the outcome is read from the
 * variables that the callbacks change and from the controls themselves.
 */
#include <gtest/gtest.h>

#include "kit/ui.h"
#include "tests/kit/kit_stage.h"

TEST(Numbers, grow_faster_and_faster_under_the_finger) {
    KitStage stage;
    int count = 0;
    Button& more = stage.layer.add(UI::hold_button("+", [&](int by) { count += by; }));
    stage.frame();
    // Taken after a frame, when the button has been laid out.
    const Vec2 at = more.on_canvas().center();
    stage.controls.handle(InputEvent::press(at));
    EXPECT_EQ(count, 1);
    // Fixed steps make two seconds of holding repeatable. The press itself counts 1, and the rest
    // up to 93 comes from these frames.
    for (int i = 0; i < 200; ++i) stage.frame(0.01);
    EXPECT_EQ(count, 93);
    stage.controls.handle(InputEvent::release(at));
    for (int i = 0; i < 100; ++i) stage.frame(0.01);
    EXPECT_EQ(count, 93);
}

TEST(Numbers, take_only_numbers) {
    KitStage stage;
    double count = 240;
    TextField& field = stage.layer.add(UI::number_field([&] { return count; }, [&](double n) { count = n; }));
    stage.frame();
    EXPECT_EQ(field.text(), "240");
    // A fraction is cut off, so 12.9 gives 12. Text that is no single number, or one too large for
    // a double, gives 0.
    for (const auto& [typed, number] :
         {std::pair("15", 15), {"7 8", 0}, {"12.9", 12}, {"много", 0}, {"1e999", 0}}) {
        field.focus();
        field.set_text(typed);
        stage.frame();
        EXPECT_EQ(field.text(), typed) << "nobody types over him";
        // The typed text is taken over once the field has lost the focus and a frame has passed;
        // until then the field leaves it alone.
        stage.controls.focus(nullptr);
        stage.frame();
        EXPECT_EQ(count, number) << typed;
        EXPECT_EQ(field.text(), std::to_string(number));
    }
}

TEST(Folds, make_their_content_when_it_is_first_seen) {
    KitStage stage;
    bool is_open = false;
    int made = 0;
    const auto content = [&made] {
        ++made;
        return std::unique_ptr<Control>(UI::label("Внутри"));
    };
    Column& fold = stage.layer.add(UI::fold({"▾", "▴", "more"}, is_open, content));
    stage.frame();
    EXPECT_EQ(made, 0);
    Button& button = *fold.find<Button>("more");
    // The third press opens the fold again and must show the content made by the first one, so
    // made stays at 1.
    for (const bool open : {true, false, true}) {
        button.press();
        EXPECT_EQ(is_open, open);
        EXPECT_EQ(fold.children().back()->visible(), open);
        EXPECT_EQ(button.text(), open ? "▴" : "▾");
    }
    EXPECT_EQ(made, 1);
}

TEST(Tables, grow_with_their_lines_and_break_those_that_may) {
    KitStage stage;
    const std::vector<TextTable::Column> columns{{"Секунда"}, {"Событие", 0, Align::BEGIN, true}};
    auto table = std::make_unique<TextTable>(columns);
    // Without lines the height is that of the heading, so the first short line gives the height of
    // one line by subtraction.
    const double heading = table->needed_height(600);
    table->add_line({{"1 с"}, {"Удар щитом"}});
    const double line = table->needed_height(600) - heading;
    EXPECT_GT(line, 10);
    table->add_line({{"2 с"}, {"Удар щитом задел три отряда сразу, и никто из них не устоял на месте"}});
    EXPECT_NEAR(table->needed_height(4000), heading + 2 * line, 1e-9);
    // The short line takes one height, so the long one must have been broken into more than two.
    EXPECT_GT(table->needed_height(300), heading + 3 * line);
}
