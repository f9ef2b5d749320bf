#include "engine/text_field.h"

#include "tests/engine/controls_stage.h"

namespace {

using Key = InputEvent::Key;

struct Form : ControlsStage {
    explicit Form(TextField::Lines lines = TextField::Lines::ONE) : field(layer.add<TextField>(lines)) {
        const auto theme = std::make_shared<Theme>();
        theme->text.font = Font::load("assets/fonts/PTSans-Bold.ttf");
        theme->text.size = 20;
        theme->text_field.style.padding = Sides(10);
        controls.set_theme(theme);
        field.set_min_size({200, 60});
        tap({100, 30});
    }
    void type(const std::string& text) { controls.handle(InputEvent::typed(text)); }
    void press(Key key) { controls.handle(InputEvent::pressed(key)); }
    double width(std::string_view text) const { return controls.theme().text.width(text); }

    TextField& field;
};

}  // namespace

TEST(TextField, is_edited_at_its_caret) {
    Form form;
    EXPECT_TRUE(form.field.has_focus());
    form.field.set_limit(12);
    int changes = 0;
    form.field.on_change = [&] { ++changes; };
    form.type("Тарвия");
    form.press(Key::LEFT);
    form.press(Key::LEFT);
    form.type("ел\n");
    EXPECT_EQ(form.field.text(), "Тарвелия");
    EXPECT_EQ(form.field.caret(), 6);
    form.press(Key::BACKSPACE);
    form.press(Key::DELETE);
    EXPECT_EQ(form.field.text(), "Тарвея");
    EXPECT_EQ(changes, 4);

    form.press(Key::END);
    form.type("12345678");
    EXPECT_EQ(form.field.text(), "Тарвея123456") << "up to the limit";
    form.field.set_text("Три");
    EXPECT_EQ(form.field.caret(), 3);
    form.press(Key::RIGHT);
    form.press(Key::HOME);
    form.press(Key::LEFT);
    form.press(Key::BACKSPACE);
    EXPECT_EQ(form.field.text(), "Три");
}

TEST(TextField, a_tap_puts_the_caret_between_two_letters) {
    Form form;
    form.type("Шлем и щит");
    const double before = form.width("Шлем "), letter = form.width("и");
    form.tap({10 + before + letter * 0.4, 30});
    EXPECT_EQ(form.field.caret(), 5);
    form.tap({10 + before + letter * 0.6, 30});
    EXPECT_EQ(form.field.caret(), 6);
}

TEST(TextField, many_lines_wrap_and_keep_every_character) {
    Form form(TextField::Lines::MANY);
    form.type("Встречаемся у восточных ворот\nна рассвете");
    EXPECT_EQ(form.field.row_count(), 3);
    form.press(Key::HOME);
    EXPECT_EQ(form.field.caret(), 30);
    form.press(Key::UP);
    EXPECT_EQ(form.field.caret(), 14);
    form.press(Key::LEFT);
    form.press(Key::END);
    EXPECT_EQ(form.field.caret(), 14) << "behind the last blank of a row begins the next";
    form.press(Key::ENTER);
    EXPECT_EQ(form.field.text(), "Встречаемся у \nвосточных ворот\nна рассвете");
    form.field.set_text("");
    EXPECT_EQ(form.field.row_count(), 1);
}

TEST(TextField, tells_when_it_is_submitted_and_left) {
    Form form;
    std::string heard;
    form.field.on_submit = [&] { heard += "submitted "; };
    form.field.on_leave = [&] { heard += "left "; };
    int keyboard_changes = 0;
    const Connection connection = form.controls.focus_changed.connect([&] { ++keyboard_changes; });

    form.press(Key::ENTER);
    EXPECT_EQ(heard, "submitted left ");
    form.field.focus();
    form.tap({700, 700});
    EXPECT_EQ(heard, "submitted left left ");
    form.type("Никому");
    EXPECT_EQ(form.field.text(), "");

    form.field.focus();
    form.field.remove();
    form.frame();
    EXPECT_EQ(form.controls.focused(), nullptr);
    EXPECT_EQ(keyboard_changes, 5) << "the keyboard goes with the field";
}

TEST(TextField, hides_a_password) {
    Form form;
    const auto shown = [&] {
        form.frame();
        form.canvas.draw(0);
        return form.canvas.picture();
    };
    form.field.set_hidden_text(true);
    form.type("тайна");
    const Picture dots = shown();
    form.field.set_text("12345");
    EXPECT_EQ(shown(), dots);
    form.field.set_hidden_text(false);
    EXPECT_NE(shown(), dots);
}
