/*
 * Stacks a portrait in a square control, from back to front: a face cut to a circle, a ring, and
 * for a level above 0 a badge with its number. The avatar chooses the face by the player's key,
 * builds on the plain portrait and slips a drawn frame in between ring and badge. The order in
 * which the layers are added therefore matters.
 */
#include "kit/portraits.h"

#include <algorithm>
#include <numbers>
#include <string>

#include "kit/containers.h"
#include "kit/labels.h"
#include "kit/sprites.h"
#include "kit/styles.h"

namespace {

// An index among the children: `portrait` adds the face as 0 and the ring as 1, so this has to
// change when that order does.
constexpr int BELOW_LEVEL = 2;  ///< above face and ring, so that the level stays readable

void put(Control& control, const Rect& rect) {
    control.place(Control::TOP_LEFT, {rect.left, rect.top, rect.right, rect.bottom});
}

void draw_bronze_frame(Item& item, Vec2 size) {
    // The measures below are written for a width of 130. At 65 `k` is 0.5, and the inner ring's
    // radius is 33 instead of 66.
    const double k = size.x / 130;
    const Vec2 centre = size / 2;
    item.draw_ring(centre, 66 * k, Colour::hex("b8743a"), 7 * k);
    // Below a width of 65 this line would get thinner than 1, so it is held there.
    item.draw_ring(centre, 70 * k, Colour::hex("f0c08a"), std::max(1.0, 2 * k));
    for (int i = 0; i < 8; ++i) {
        const double angle = (i - 2) * std::numbers::pi / 4;
        item.draw_circle(centre + Vec2::at_angle(angle) * (66 * k), 5 * k, Colour::hex("e0a060"));
    }
}

}  // namespace

std::unique_ptr<Control> UI::portrait(const Texture& t, double size, int level) {
    auto made = spacer(size, size);
    made->set_align(Align::CENTER, Align::CENTER);
    // The face takes 0.74 of the size and leaves 0.13 free on each side for the ring.
    Image& face = made->add(image(t, Vec2{0.74, 0.74} * size, true));
    face.set_position(Vec2{0.13, 0.13} * size);
    face.item().set_material(circle_mat());
    made->add<Image>(tex("assets/sprites/ui/portrait_ring.png"), Image::Fit::STRETCH).place(Control::FULL);
    if (level > 0) {
        const Rect place = Rect::sized(0.7 * size, 0.62 * size, 0.3 * size, 0.36 * size);
        put(made->add<Image>(tex("assets/sprites/ui/badge.png"), Image::Fit::STRETCH), place);
        // At size 120 the letters are 20 high; at 80 the product gives 13, and the minimum of 14
        // holds.
        const int letters = std::max(14, static_cast<int>(0.17 * size));
        Label& number = made->add(outlined(std::to_string(level), letters, WHITE));
        number.set_text_align(Align::CENTER, Align::CENTER);
        number.set_growth(Align::CENTER, Align::CENTER);
        put(number, place);
    }
    return made;
}

std::unique_ptr<Control> UI::avatar(std::string_view av, std::string_view fr, double size, int level) {
    const std::string_view key = av.starts_with("h:") ? av.substr(2) : av;
    auto made = portrait(
        av.empty() ? tex("assets/sprites/ui/m_scout.png") : face_tex(key, Texture::When::LATER), size, level);
    if (fr == "bronze") {
        Control& frame = made->add<Control>();
        frame.place(Control::FULL);
        frame.set_drawing(draw_bronze_frame);
        // Added last, the frame would lie over badge and number. Without a level it is at this
        // index already.
        frame.move_to(BELOW_LEVEL);
    }
    return made;
}
