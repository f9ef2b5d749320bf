/*
 * Puts together the default look of controls from the kit's colours, boxes and skins. The theme is
 * filled in while it can still be changed and is handed out as shared and constant.
 */
#include "kit/theme.h"

#include "engine/pictures.h"
#include "kit/palette.h"
#include "kit/skin.h"
#include "kit/sprites.h"
#include "kit/styles.h"

namespace {

constexpr Colour TROUGH = Colour::hex("0a0f1c"), BRONZE = Colour::hex("8a7048");

// With a border width of 0 `box` leaves out the shadow, so fills and scroll bars lie flat.
Style flat(const Colour& colour, double radius, double margin) {
    return UI::box(colour, colour, radius, 0, margin);
}

// The last stop has alpha 0, so the gold fades out at the end of the gradient.
Texture gold_knob() {
    const pictures::Gradient gold{{0, Colour::hex("fff3c8")},
                                  {0.62, Colour::hex("e0b85a")},
                                  {0.78, Colour::hex("8a5a1a")},
                                  {1, {0.88F, 0.72F, 0.35F, 0}}};
    return Texture(pictures::radial(46, 46, gold));
}

}  // namespace

std::shared_ptr<const Theme> UI::make_theme() {
    // Has to come first, because the next lines copy `font_body` into the theme.
    fonts();
    const auto theme = std::make_shared<Theme>();
    theme->text = {.font = font_body, .size = 24, .colour = CREAM};

    theme->button.styles = skin("blue");
    theme->button.text = {WHITE, WHITE, Colour::hex("ffe7a8"), {0.78F, 0.78F, 0.8F}};
    theme->button.outline = BLACK.with_alpha(0.55F);
    theme->button.outline_width = 4;

    theme->panel = box(NAVY_CARD, EDGE, 12, 2);

    theme->progress_bar = {box(TROUGH, Colour::hex("6b5d48"), 7, 1), flat(Colour::hex("6fbf4a"), 7, 12)};

    auto& slider = theme->slider;
    slider.track = box(TROUGH, BRONZE, 8, 2, 10);
    slider.fill = flat(Colour::hex("3f9a3a"), 8, 10);
    slider.fill_hovered = flat(Colour::hex("56b84c"), 8, 10);
    // Both states share one texture, so the picture is made only once.
    slider.knob = slider.knob_hovered = gold_knob();

    theme->scroll_bar = {flat({0, 0, 0, 0.25F}, 4, 4), flat({0.79F, 0.63F, 0.31F, 0.7F}, 4, 4),
                         flat({0.9F, 0.75F, 0.4F, 0.9F}, 4, 4)};

    theme->text_field = {box(TROUGH, BRONZE, 8, 2), CREAM, DIM, GOLD};
    // Made opaque, so that what lies under a tooltip doesn't shine through its text.
    theme->tooltip = {box(NAVY_CARD.with_alpha(1), EDGE, 8, 1), CREAM};

    theme->row_gap = 10;
    theme->column_gap = 8;
    return theme;
}
