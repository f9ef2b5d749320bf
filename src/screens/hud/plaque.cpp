#include "screens/hud/plaque.h"

#include "kit/ui.h"

std::unique_ptr<Panel> hud_plaque(std::unique_ptr<Control> content, double min_w) {
    constexpr Sides PADDING{2, 2, 26, 2};
    auto made = UI::plaque(std::move(content), min_w);
    Style style = UI::tex_box("plaque", WHITE, 30, 18);
    style.padding = PADDING;
    made->set_style(std::move(style));
    return made;
}

Style hud_box(const Colour& border, double border_width) {
    return UI::box({0.04F, 0.08F, 0.17F, 0.85F}, border, 10, border_width, 6);
}
