/*
 * Makes the text buttons of the kit and gives them their skins, their disabled state and their
 * pulse. The coloured variants start from the plain button and then override its size or look, so
 * the later call wins. A press runs `on_down` for the pulse, apart from `on_press`, which carries
 * the caller's callback.
 */
#include "kit/buttons.h"

#include <algorithm>

#include "engine/animation.h"
#include "engine/frames.h"
#include "kit/skin.h"

namespace {

Task<> shrink_and_return(Control& c) {
    Item& item = c.item();
    item.set_pivot(c.size() / 2);
    const auto scale = [&item](double k) { item.set_scale(k); };
    // Starting from the present scale keeps a press during a running pulse from making the control
    // jump.
    Animation pulse =
        Animation().change(item.scale().x, 0.93, 0.06, scale).change(0.93, 1, 0.12, scale, Ease::BACK_OUT);
    pulse.start();
    while (pulse.running()) co_await frames::next();
}

}  // namespace

std::unique_ptr<Button> UI::button(std::string text, Callback<void()> cb, double size, double min_w) {
    auto made = std::make_unique<Button>(std::move(text));
    made->set_font_size(size);
    made->set_min_size({min_w, 56});
    made->on_press = std::move(cb);
    // The bare pointer is good for as long as it is used, since the button itself holds this
    // callback.
    made->on_down = [b = made.get()] { press_pulse(*b); };
    return made;
}

std::unique_ptr<Button> UI::gold_button(std::string text, Callback<void()> cb, double size, double min_w) {
    auto made = button(std::move(text), std::move(cb), size, min_w);
    made->set_min_size({min_w, 64});
    style_button(*made, "green");
    return made;
}

std::unique_ptr<Button> UI::red_button(std::string text, Callback<void()> cb, double size, double min_w) {
    auto made = button(std::move(text), std::move(cb), size, min_w);
    style_button(*made, "red");
    // These colours have to follow `style_button`, which resets the look of the text.
    made->set_text_colour(ButtonState::NORMAL, Colour::hex("fff1e0"));
    made->set_text_colour(ButtonState::HOVERED, WHITE);
    return made;
}

std::unique_ptr<Button> UI::yellow_button(std::string text, Callback<void()> cb, double size, double min_w) {
    auto made = button(std::move(text), std::move(cb), size, min_w);
    style_button(*made, "gold");
    return made;
}

void UI::style_button(Button& b, const std::string& kind) {
    const auto styles = skin(kind);
    for (const auto state :
         {ButtonState::NORMAL, ButtonState::HOVERED, ButtonState::PRESSED, ButtonState::DISABLED})
        b.set_style(state, styles[static_cast<std::size_t>(state)]);
    // Without this a tab that was golden would keep its golden text in the next skin.
    b.reset_text_look();
    if (kind != "gold") return;
    b.set_text_colour(ButtonState::NORMAL, Colour::hex("fff4d6"));
    b.set_text_colour(ButtonState::HOVERED, WHITE);
    b.set_text_colour(ButtonState::PRESSED, Colour::hex("ffe7a8"));
    b.set_outline(Colour::hex("3a2205"), 7);
}

void UI::why(Button& b, std::string text) {
    // Has to come before the move, which may leave the text empty.
    b.set_enabled(text.empty());
    b.set_reason(std::move(text));
}

void UI::press_pulse(Control& c) {
    if (c.controls()) c.tasks().add(shrink_and_return(c));
}

bool RoundButton::hit(Vec2 point, Vec2 size) const {
    // In a rectangle of 100 by 60 the radius is 30 around (50, 30), so (10, 30) misses.
    return point.distance(size / 2) <= std::min(size.x, size.y) / 2;
}
