/*
 * Builds a menu entry as a column: a picture that can be pressed, with its name below. The dot is
 * a child of the picture and the number a child of the dot, so both go where the picture goes. The
 * constructor leaves the dot hidden until `set_badge` gets a number above 0.
 */
#include "kit/menu_button.h"

#include <algorithm>

#include "kit/containers.h"
#include "kit/labels.h"
#include "kit/sprites.h"

UI::MenuButton::MenuButton(const std::string& icon, std::string text, Callback<void()> cb, double size)
    : Column(-10) {
    set_content_align(Align::CENTER);

    picture_ = &add<ImageButton>(tex("assets/sprites/ui/m_" + icon + ".png"));
    picture_->set_min_size({size, size});
    picture_->set_align(Align::CENTER, Align::BEGIN);
    picture_->on_press = std::move(cb);
    // Darkens the picture while it is pressed; `on_up` has to put the tint back.
    picture_->on_down = [this] { picture_->item().set_tint({0.8F, 0.8F, 0.8F}); };
    picture_->on_up = [this] { picture_->item().set_tint(WHITE); };

    name_below_ = &add(outlined(std::move(text), 19, Colour::hex("fff1cf")));
    name_below_->set_text_align(Align::CENTER, Align::BEGIN);

    counter_ = &picture_->add(image(tex("assets/sprites/ui/dot.png"), {34, 34}));
    // The dot is 34 wide but starts 30 before the right edge, so it sticks out by 4: at size 96 it
    // spans 66 to 100.
    counter_->set_position({size - 30, 0});
    counter_->set_visible(false);
    count_ = &counter_->add(outlined("", 18, WHITE));
    count_->set_min_size({34, 32});
    count_->set_text_align(Align::CENTER, Align::CENTER);
}

std::unique_ptr<UI::MenuButton> UI::menu_button(const std::string& icon, std::string caption,
                                                Callback<void()> cb, double size) {
    return std::make_unique<MenuButton>(icon, std::move(caption), std::move(cb), size);
}

void UI::set_badge(MenuButton& menu_btn, int n) {
    menu_btn.dot().set_visible(n > 0);
    // The text stops at 99, so 150 shows as 99. At 0 it is still written, but the dot is hidden.
    menu_btn.dot_label().set_text(std::to_string(std::min(n, 99)));
}
