#include "screens/hud/outcome_badge.h"

#include <array>
#include <vector>

namespace {

constexpr Colour DARK = Colour::hex("2a1606");

struct Metal {
    Colour blade, hilt;
};

void draw_shape(Item& item, std::span<const Vec2> outline, const Colour& fill, const Colour& rim,
                double width) {
    item.draw_colored_polygon(outline, fill);
    std::vector<Vec2> closed(outline.begin(), outline.end());
    closed.push_back(outline.front());
    item.draw_polyline(closed, rim, width, true);
}

/// The tip of a blade that has broken off.
void draw_piece(Item& item, Vec2 from, Vec2 along, double length, const Colour& blade) {
    const Vec2 across{-along.y, along.x};
    const std::array outline{from + across * 3,     from + along * (length - 6) + across * 3,
                             from + along * length, from + along * (length - 6) - across * 3,
                             from - across * 3,     from + along * 2};
    draw_shape(item, outline, blade.darkened(0.1F), DARK, 1.5);
}

/// `broken`: the share of its blade that it still has; 0 for a whole one.
void draw_sword(Item& item, Vec2 base, Vec2 along, double length, const Metal& metal, double broken = 0) {
    const Vec2 across{-along.y, along.x};
    const Vec2 hilt = base + along * 9;
    const Vec2 tip = hilt + along * (broken > 0 ? length * broken : length);
    std::vector<Vec2> blade;
    if (broken > 0)
        blade = {hilt + across * 3,
                 tip + across * 3,
                 tip + along * 3 + across,
                 tip - along,
                 tip + along * 2 - across * 2,
                 tip - across * 3,
                 hilt - across * 3};
    else
        blade = {hilt + across * 3, tip - along * 6 + across * 3, tip, tip - along * 6 - across * 3,
                 hilt - across * 3};
    draw_shape(item, blade, metal.blade, DARK, 1.5);
    item.draw_line(hilt, tip - along * (broken > 0 ? 2 : 6), WHITE.with_alpha(0.55F), 1, true);
    if (broken > 0)
        draw_piece(item, tip + along * 6 - across * 7, along.rotated(0.75), length * (1 - broken),
                   metal.blade);

    item.draw_line(hilt + across * 9, hilt - across * 9, DARK, 6, true);
    item.draw_line(hilt + across * 8, hilt - across * 8, metal.hilt, 3.5, true);
    item.draw_line(hilt, base - along, DARK, 5, true);
    item.draw_line(hilt, base, Colour::hex("7a4a1e"), 3, true);
    item.draw_circle(base - along * 2, 3.6, DARK);
    item.draw_circle(base - along * 2, 2.6, metal.hilt);
}

void draw_laurel(Item& item, Vec2 centre) {
    constexpr int LEAVES = 7;
    constexpr double DEGREE = math::PI / 180;
    for (const double side : {-1.0, 1.0}) {
        for (int i = 0; i < LEAVES; ++i) {
            const auto [sin, cos] = math::sin_cos((110 - 22 * i) * DEGREE);
            const Vec2 middle = centre + Vec2{side * cos * 27, sin * 27 - 1};
            const Vec2 along{side * sin, -cos}, across{-along.y, along.x};
            const std::array leaf{middle - along * 7, middle + across * 3.2, middle + along * 7,
                                  middle - across * 3.2};
            draw_shape(item, leaf, Colour::hex("e9c25a"), Colour::hex("6b4a12"), 1.2);
        }
    }
}

}  // namespace

void draw_outcome_badge(Item& item, Vec2 centre, bool win) {
    if (!win) {
        constexpr Metal IRON{Colour::hex("ffc9bf"), Colour::hex("c8463a")};
        return draw_sword(item, centre + Vec2{-12, 18}, Vec2{0.3, -1}.normalised(), 36, IRON, 0.5);
    }
    constexpr Metal GOLD{Colour::hex("fff1c2"), Colour::hex("e0aa3a")};
    draw_laurel(item, centre);
    draw_sword(item, centre + Vec2{-13, 13}, Vec2{1, -1}.normalised(), 40, GOLD);
    draw_sword(item, centre + Vec2{13, 13}, Vec2{-1, -1}.normalised(), 40, GOLD);
}
