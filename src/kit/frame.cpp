/*
 * Draws the decoration of windows: frame, ground, ribbon, the headline after a fight and soft
 * light. The drawing functions work on the size they are given at each call, so a control carries
 * its decoration along when it is resized. Frame and window ground share one picture and one tint,
 * which keeps them alike. The two generated textures are made once and shared by all who draw with
 * them.
 */
#include "kit/frame.h"

#include "engine/image.h"
#include "engine/pictures.h"
#include "kit/labels.h"
#include "kit/palette.h"
#include "kit/sprites.h"
#include "kit/styles.h"

namespace {

// Made at the first call and never destroyed, so no destructor has to run at the program's end.
// The same holds for `soft_disc`.
const Texture& frame_tint() {
    static const auto& tint = *new Texture(pictures::linear(
        4, 128,
        {{0, {0.35F, 0.55F, 0.9F, 0.22F}}, {0.35, {0.2F, 0.35F, 0.6F, 0}}, {1, {0, 0, 0.02F, 0.38F}}}));
    return tint;
}

// It is white so that a tint alone decides the colour of the light.
const Texture& soft_disc() {
    static const auto& disc = *new Texture(
        pictures::radial(128, 128, {{0, WHITE}, {0.4, WHITE.with_alpha(0.45F)}, {1, WHITE.with_alpha(0)}}));
    return disc;
}

/// The ornament points to the top left corner; for the others it is mirrored.
void draw_corners(Item& item, Vec2 size) {
    constexpr double SIDE = 92, BEYOND = 4;
    const Texture corner = UI::tex("assets/sprites/ui/corner.png");
    const double near = -BEYOND, right = size.x + BEYOND, bottom = size.y + BEYOND;
    for (const double outer_x : {near, right})
        for (const double outer_y : {near, bottom}) {
            // At a width of 400 the left ornament runs from -4 to 88 and the right one from 404
            // back to 312. The reversed edges are what mirrors it.
            const Vec2 inner{outer_x == near ? near + SIDE : right - SIDE,
                             outer_y == near ? near + SIDE : bottom - SIDE};
            item.draw_texture_rect(corner, {outer_x, outer_y, inner.x, inner.y});
        }
}

void draw_picture(Item& item, const Rect& area) {
    const Rect inside = Rect::sized(150, 70, 320, 80);  // what the sprite holds inside its own frame
    item.draw_texture_part(UI::tex("assets/sprites/ui/frame.png"), area, inside);
}

// The order is that of the layers: the picture at the bottom, then the borders, the tint over the
// picture, the band for the title, and the corner ornaments on top of them all.
void draw_frame(Item& item, Vec2 size) {
    const Rect whole{0, 0, size.x, size.y};
    draw_picture(item, whole.grown(-10));
    item.draw_box(whole.grown(-8), {.border = Colour::hex("e6c06a"),
                                    .radius = Box::Corners(16),
                                    .border_width = Sides(5),
                                    .shadow = BLACK.with_alpha(0.6F),
                                    .shadow_size = 18});
    item.draw_box(
        whole.grown(-20),
        {.border = {0.9F, 0.75F, 0.42F, 0.45F}, .radius = Box::Corners(10), .border_width = Sides(2)});
    item.draw_texture_rect(frame_tint(), whole.grown(-14));
    item.draw_box({16, 16, size.x - 16, 58}, {.fill = {0.015F, 0.03F, 0.07F, 0.9F},
                                              .border = UI::EDGE,
                                              .radius = {10, 10, 0, 0},
                                              .border_width = {0, 0, 0, 3},
                                              .shadow = BLACK.with_alpha(0.35F),
                                              .shadow_size = 6,
                                              .shadow_offset = {0, 4}});
    draw_corners(item, size);
}

void draw_ribbon(Item& item, Vec2 size) {
    // The margins hold the ribbon's ends, which keep their shape while the middle stretches with
    // the width.
    item.draw_nine_patch(UI::tex("assets/sprites/ui/ribbon.png"), {0, 0, size.x, size.y}, {90, 30, 90, 40});
}

}  // namespace

std::unique_ptr<Control> UI::frame_panel() {
    auto made = std::make_unique<Control>();
    made->set_input(Control::Input::TAKE);
    made->set_drawing(draw_frame);
    return made;
}

void UI::draw_window_ground(Item& item, const Rect& area) {
    draw_picture(item, area);
    item.draw_texture_rect(frame_tint(), area);
}

UI::Ribbon::Ribbon(std::string text, double w, double size)
    : caption_(&add(outlined(std::move(text), size, Colour::hex("fff1cf")))) {
    // The column of children owns the caption; `caption_` only points to it.
    fonts();
    set_min_size({w, 96});
    caption_->set_font(font_title);
    caption_->set_fit(Label::Fit::CLIPPED);
    caption_->set_text_align(Align::CENTER, Align::CENTER);
    // Leaves the ribbon's ends free: of a width of 520 the text gets 380, and what is longer is
    // clipped.
    caption_->place(FULL, {70, 0, -70, -14});
    set_drawing(draw_ribbon);
}

std::unique_ptr<UI::Ribbon> UI::ribbon(std::string text, double w, double size) {
    return std::make_unique<Ribbon>(std::move(text), w, size);
}

std::unique_ptr<Control> UI::headline(const std::string& text, const Colour& colour) {
    constexpr double HEIGHT = 64, SIZE = 46, BESIDE = 24, RULE = 150;
    constexpr Vec2 LIGHT{520, 110};
    auto made = std::make_unique<Control>();
    made->expand_width();
    // Added before the words so that it lies behind them. It is 110 high in a control of at least
    // 64, so the light may spill over by 23 above and below.
    made->add(glow(LIGHT, colour.with_alpha(0.35F)))
        .place(Control::CENTERED, {-LIGHT.x / 2, -LIGHT.y / 2, LIGHT.x / 2, LIGHT.y / 2});
    Label& words = made->add(title(text, SIZE, colour));
    words.place(Control::FULL);
    words.set_text_align(Align::CENTER, Align::CENTER);
    // Words 200 wide give a half of 124: the rules run from 124 to 274 on both sides of the
    // middle, and the control asks for a width of 548. This is measured once, so the rules do not
    // follow a later change of the text.
    const double half = words.needed_width() / 2 + BESIDE;
    made->set_min_size({2 * (half + RULE), HEIGHT});
    made->set_drawing([half, colour](Item& item, Vec2 size) {
        for (const double side : {-1.0, 1.0})
            item.draw_line({size.x / 2 + side * half, size.y / 2},
                           {size.x / 2 + side * (half + RULE), size.y / 2}, colour.with_alpha(0.6F), 2);
    });
    return made;
}

std::unique_ptr<Control> UI::glow(Vec2 size, const Colour& col) {
    // Stretching turns the round disc into an ellipse where the size is not square.
    auto made = std::make_unique<Image>(soft_disc(), Image::Fit::STRETCH);
    made->set_min_size(size);
    made->item().set_tint(col);
    made->item().set_material(Material::additive());
    return made;
}
