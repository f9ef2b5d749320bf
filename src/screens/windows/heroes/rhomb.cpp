/*
 * Draws the diamond of a skill from its Look, in layers: glow, fill, picture or inner line,
 * padlock or letter, and the edge on top. All sizes follow from the area given to draw. A picture
 * that is still loading does not hold up the drawing: a task waits for it and then asks for
 * another draw.
 */
#include "screens/windows/heroes/rhomb.h"

#include "base/text.h"
#include "content/skills.h"
#include "engine/frames.h"
#include "kit/sprites.h"
#include "screens/windows/heroes/emblems.h"

namespace {

constexpr double INSIDE = 3;  ///< how far its corners stay from the sides of its area
constexpr Colour GLOW = Colour::hex("ffd86a", 0.45F);

/// Upper, right, lower and left corner, `k` times as far from the middle.
std::array<Vec2, 4> corners(Vec2 size, double k) {
    // In an area of 100 the reach is 47, so the corners lie at 3 and 97. With k = 1.1 it is 51.7,
    // and the glow of a selected one stands out 1.7 beyond the area.
    const Vec2 centre = size / 2, reach = centre - Vec2{INSIDE, INSIDE};
    return {centre + Vec2{0, -reach.y * k}, centre + Vec2{reach.x * k, 0}, centre + Vec2{0, reach.y * k},
            centre + Vec2{-reach.x * k, 0}};
}

void outline(Item& item, const std::array<Vec2, 4>& points, const Colour& colour, double width) {
    // Begins and ends in the middle of a side, so that all four corners are joints of the line and
    // none is an open end.
    const Vec2 closed[] = {points[0].lerp(points[1], 0.5), points[1], points[2], points[3], points[0],
                           points[0].lerp(points[1], 0.5)};
    item.draw_polyline(closed, colour, width, true);
}

}  // namespace

Rhomb::Rhomb(Look look, double size) : look_(std::move(look)) {
    set_min_size({size, size});
    set_align(Align::CENTER, Align::CENTER);
}

Rhomb::Look Rhomb::of(const SkillCard* card) {
    if (!card) return {.glyph = "?"};
    const Colour& colour = colour_of(card->rarity);
    // A card without a name gets the same "?" as an unknown one, but keeps the colours of its
    // rarity.
    return {.fill = colour.darkened(0.55F),
            .edge = colour.lightened(0.15F),
            .glyph = card->name.empty() ? "?" : text::cut(card->name, 1)};
}

void Rhomb::draw(Item& item, Vec2 size) {
    if (look_.selected) item.draw_colored_polygon(corners(size, 1.1), GLOW);
    const auto whole = corners(size, 1);
    item.draw_colored_polygon(whole, look_.fill);
    // Draw may run several times while the picture loads; done() keeps it from starting a second
    // wait beside the first.
    if (look_.picture.state() == Texture::State::LOADING && reading_.done()) reading_ = redraw_when_read();
    if (look_.picture) {
        // Cuts the middle diamond out of the picture, in the same order as corners(): upper,
        // right, lower, left. Both orders must change together.
        constexpr Vec2 INNER_DIAMOND[] = {{0.5, 0}, {1, 0.5}, {0.5, 1}, {0, 0.5}};
        item.draw_textured_polygon(whole, INNER_DIAMOND, look_.picture);
    } else {
        outline(item, corners(size, 0.72), look_.edge.faded(0.35F), 2);
    }
    // A lock wins over the letter, so a locked place never shows both.
    if (look_.locked) {
        emblems::draw_padlock(item, size / 2, 0.42 * size.y,
                              {Colour::hex("8a90a0"), Colour::hex("6a7080"), Colour::hex("1a1e28")});
    } else if (!look_.glyph.empty()) {
        const TextLook letters{UI::font_title, 0.36 * size.y, WHITE, Colour::hex("0a0a14"), 0.06 * size.y};
        letters.draw(item, {0, 0, size.x, size.y}, look_.glyph, Item::Align::CENTER);
    }
    outline(item, whole, look_.edge, look_.selected ? 6 : 4);
}

Task<> Rhomb::redraw_when_read() {
    while (look_.picture.state() == Texture::State::LOADING) co_await frames::next();
    redraw();
}
