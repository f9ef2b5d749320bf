/*
 * Shows one question at a time in a layer of its own. show() fills the layer with a full-screen
 * catcher for taps beside the panel, then the panel with its choices; hide() empties it again. The
 * layer's visibility is the whole state that shown() reports.
 */
#include "screens/shell/popup.h"

#include <algorithm>

#include "kit/ui.h"
#include "screens/shell/shell.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"

namespace {

constexpr int LAYER_OF_POPUPS = 3;  // made after the windows, it lies above them
constexpr double WIDTH = 300, FROM_POINT = 24;
constexpr Sides FREE{10, 80, 10, 140};  ///< of the screen, for what else stands there

const Colour NAVY{0.04F, 0.08F, 0.17F};

// Over a window the panel is opaque, with a thicker border and a shadow, so it stands out from
// what lies behind it.
Style background(bool over_window) {
    if (!over_window) return UI::box(NAVY.with_alpha(0.95F), UI::EDGE, 14, 2, 12);
    Style style = UI::box(NAVY, Colour::hex("e6c06a"), 14, 4, 14);
    Box& box = std::get<Box>(style.look);
    box.shadow = BLACK.with_alpha(0.6F);
    box.shadow_size = 14;
    return style;
}

}  // namespace

// Centres the panel on the point's height and sets it 24 to one side, then clamps it into the free
// part of the screen. For a point at x = 100 and a panel 300 wide, the right side gives 124; the
// left gives -224, which becomes FREE.left.
Vec2 popup_layout::place(Vec2 at, Vec2 panel, Vec2 screen, bool left) {
    const double x = left ? at.x - panel.x - FROM_POINT : at.x + FROM_POINT, y = at.y - panel.y / 2;
    return {math::clamp(x, FREE.left, screen.x - panel.x - FREE.right),
            math::clamp(y, FREE.top, screen.y - panel.y - FREE.bottom)};
}

Popup::Popup(Controls& controls, Shell& shell) : shell_(shell), layer_(controls.add_layer(LAYER_OF_POPUPS)) {
    layer_.set_visible(false);
}

void Popup::show(Question question) {
    // Drops a question that is still open; its choices are not run.
    layer_.clear();
    layer_.set_visible(true);
    Control& beside = layer_.add<Control>();
    // Added before the panel, so it lies below it and gets the taps that miss it.
    beside.place(Control::FULL);
    beside.on_tap = [this, dismiss = question.dismiss](Vec2 at) {
        hide();
        shell_.toasts.show(dismiss);
        on_beside(at);
    };

    Panel& panel = layer_.add<Panel>(background(shell_.windows.is_open()));
    panel.set_name("popup");
    Column& column = panel.add<Column>(8);
    column.set_min_size({WIDTH, 0});
    column.add(UI::label(question.head, 21, UI::GOLD, true));
    if (question.extra) column.add(std::move(question.extra));
    for (Choice& choice : question.choices) {
        Button& button = column.add(UI::button(choice.text, nullptr, 22, WIDTH));
        UI::style_button(button, choice.style);
        button.on_press = [this, run = std::move(choice.run)] {
            hide();
            run();
        };
    }
    // Comes last, because the panel's size depends on the head, the extra and the choices put into
    // it.
    panel.set_position(popup_layout::place(question.at, panel.size(), layer_.size(), question.left));
}

void Popup::hide() {
    layer_.clear();
    layer_.set_visible(false);
}
