/*
 * Builds controls that callers put into their own screens: a backdrop, a dimmed card, text fields,
 * a link and a centred label. Ownership goes out with the returned unique_ptr; the raw pointers
 * kept here, such as the content of a card, lean on the parent that owns the control.
 */
#include "screens/shell/forms.h"

#include "kit/ui.h"

std::unique_ptr<Control> forms::backdrop(const std::string& picture, const Colour& tint) {
    auto made = std::make_unique<Image>(UI::backdrop("assets/sprites/bg/" + picture), Image::Fit::COVER);
    made->item().set_own_tint(tint);
    made->place(Control::FULL);
    return made;
}

forms::Card forms::card(double dim, const Style& panel, double min_width, double gap) {
    auto screen = std::make_unique<Control>();
    screen->set_input(Control::Input::TAKE);
    screen->place(Control::FULL);
    // dim is captured by value, because the drawing runs after card() has returned. With 0.7 the
    // screen behind keeps 30% of its brightness.
    screen->set_drawing([dim](Item& item, Vec2 size) {
        item.draw_rect({0, 0, size.x, size.y}, BLACK.with_alpha(static_cast<float>(dim)));
    });
    Panel& frame = screen->add<Panel>(panel);
    frame.place(Control::CENTERED);
    frame.set_growth(Align::CENTER, Align::CENTER);
    Column& content = frame.add<Column>(gap);
    content.set_min_size({min_width, 0});
    // content belongs to the tree under screen and is valid as long as that lives; moving the
    // unique_ptr doesn't move the control.
    return {std::move(screen), &content};
}

std::unique_ptr<TextField> forms::field(const std::string& hint, int limit) {
    auto made = std::make_unique<TextField>();
    made->set_hint(hint);
    made->set_limit(limit);
    made->set_font_size(28);
    made->set_min_size({0, 64});
    made->set_colours({0.15F, 0.1F, 0.05F}, {0.45F, 0.38F, 0.3F});
    made->set_style(UI::box({0.98F, 0.94F, 0.84F, 0.97F}, Colour::hex("e7c46a"), 12, 3));
    return made;
}

std::unique_ptr<Row> forms::password(std::unique_ptr<TextField> field, double eye_size, Vec2 eye) {
    field->set_hidden_text(true);
    field->set_keyboard(TextField::Keyboard::PASSWORD);
    field->expand_width();
    // f is taken before field is moved into the row. It stays good, since the same row owns both
    // the field and this button.
    auto shows = UI::button(
        "👁", [f = field.get()] { f->set_hidden_text(!f->hidden_text()); }, eye_size);
    shows->set_min_size(eye);
    shows->set_name("eye");
    return UI::hbox({std::move(field), std::move(shows)}, 8);
}

std::unique_ptr<Button> forms::link(const std::string& text, Callback<void()> cb) {
    auto made = std::make_unique<Button>(text);
    made->on_press = std::move(cb);
    made->set_style(Style{{}, {8, 10}});
    made->set_font_size(22);
    // Hover and press get the same gold as rest, so the words don't change colour under a finger.
    for (const auto state : {ButtonState::NORMAL, ButtonState::HOVERED, ButtonState::PRESSED})
        made->set_text_colour(state, UI::GOLD);
    return made;
}

std::unique_ptr<Label> forms::centred(std::unique_ptr<Label> label) {
    label->set_text_align(Align::CENTER, Align::CENTER);
    return label;
}
