/*
 * Writes outlined, centred texts and round faces over battles. The variants for numbers and bars
 * only choose an outline and leave the drawing to `ztext`, which measures with the font it draws
 * with. `TextSize` measures with the body font, so its boxes fit texts that aren't titles.
 */
#include "effects/battle_text.h"

#include <algorithm>
#include <array>

#include "kit/sprites.h"

void ztext(Item& item, Vec2 p, std::string_view text, double size, const Colour& colour,
           const TextStroke& outline, bool title) {
    UI::fonts();
    const Font& font = title ? UI::font_title : UI::font_body;
    const Vec2 start{p.x - font.width(text, size) / 2, p.y};
    // The outline goes first, so that the letters lie on top of it.
    item.draw_string_outline(font, start, text, Item::Align::LEFT, -1, size, outline.width, outline.colour);
    item.draw_string(font, start, text, Item::Align::LEFT, -1, size, colour);
}

// An even width of at least 3: `k` = 2 gives 10, while `k` = 0.5 would give 2 and is raised to 3.
double num_outline(double k) { return std::max(3.0, 2 * math::round(2.5 * k)); }

void num_text(Item& item, Vec2 p, std::string_view text, double size, const Colour& colour, double k) {
    constexpr Colour EDGE{0.05F, 0.03F, 0.02F, 0.95F};
    ztext(item, p, text, size, colour, {num_outline(k), EDGE.faded(colour.a)});
}

void bar_text(Item& item, Vec2 p, std::string_view text, double size, const Colour& colour, bool title) {
    ztext(item, p, text, size, colour,
          {std::max(3.0, std::floor(size / 4)), BLACK.with_alpha(0.85F * colour.a)}, title);
}

void draw_face(Item& item, Vec2 c, double r, const Texture& face, float alpha) {
    if (face.state() == Texture::State::ABSENT) return item.draw_circle(c, r, WHITE.with_alpha(alpha));
    constexpr int POINTS = 24, TRIANGLES = POINTS - 2;
    constexpr double CUT = 0.42;
    static const auto rim = [] {
        std::array<Vec2, POINTS> points;
        for (int i = 0; i < POINTS; ++i)
            points[static_cast<std::size_t>(i)] = Vec2::at_angle(2 * math::PI * i / POINTS);
        return points;
    }();
    std::array<Vec2, 3 * TRIANGLES> places, uvs;
    std::array<Colour, 3 * TRIANGLES> colours;
    colours.fill(WHITE.with_alpha(alpha));
    // A fan around the first rim point: triangle `i` takes the points 0, i + 1 and i + 2, so 22
    // triangles fill the polygon of 24 corners.
    for (std::size_t i = 0; i < TRIANGLES; ++i)
        for (std::size_t corner = 0; corner < 3; ++corner) {
            const Vec2 d = rim[corner == 0 ? 0 : i + corner];
            places[3 * i + corner] = c + d * r;
            // `CUT` is both the radius and the height of the centre, so the circle touches the
            // picture's upper edge and ends at 0.84 of its height.
            uvs[3 * i + corner] = Vec2{0.5, CUT} + d * CUT;
        }
    item.draw_triangles(places, colours, uvs, face);
}

TextSize::TextSize(std::string_view text, double size) {
    constexpr double CAPITALS = 0.74;
    UI::fonts();
    width = UI::font_body.width(text, size);
    height = CAPITALS * size;
}
