/*
 * Draws a small sign for what a march does, from lines, arcs and polygons placed as offsets around
 * a centre. The phase's text picks the sign, and a text that is not listed draws nothing. Sword
 * and arrow take a factor of 1 or -1 that mirrors them, so one shape serves both directions.
 */
#include "kit/phase_glyph.h"

#include <initializer_list>
#include <numbers>
#include <vector>

namespace {

constexpr Colour LIGHT{1, 1, 1, 0.95F}, SHADE{0, 0, 0, 0.6F}, GRIP{0.95F, 0.8F, 0.45F};

void polygon(Item& ci, Vec2 c, std::initializer_list<Vec2> points) {
    std::vector<Vec2> placed;
    for (const Vec2 p : points) placed.push_back(c + p);
    ci.draw_colored_polygon(placed, LIGHT);
}

// With `side` 1 the tip is at the upper left and the hilt at the lower right; -1 swaps left and
// right, and the two together cross.
void sword(Item& ci, Vec2 c, double side) {
    const Vec2 tip = c + Vec2{-7 * side, -7}, hilt = c + Vec2{4 * side, 4};
    const Vec2 along = (hilt - tip).normalised(), across{-along.y, along.x};
    // The wider dark line has to come first: the light one over it leaves a rim of (4.2 - 2.4) / 2
    // = 0.9 on either side.
    ci.draw_line(tip, hilt, SHADE, 4.2, true);
    ci.draw_line(tip, hilt, LIGHT, 2.4, true);
    ci.draw_line(hilt - across * 3.6, hilt + across * 3.6, LIGHT, 2.2, true);
    ci.draw_line(hilt, hilt + along * 3.4, GRIP, 2.6, true);
}

void arrow(Item& ci, Vec2 c, double way) {
    polygon(ci, c, {{7 * way, 0}, {0, -6}, {0, -2}, {-7 * way, -2}, {-7 * way, 2}, {0, 2}, {0, 6}});
}

}  // namespace

void UI::phase_glyph(Item& ci, Vec2 c, std::string_view ph) {
    constexpr double PI = std::numbers::pi;
    if (ph == "fight" || ph == "fight_join") {
        sword(ci, c, -1);
        sword(ci, c, 1);
    } else if (ph == "work") {
        ci.draw_line(c + Vec2{-5, 6}, c + Vec2{3, -3}, LIGHT, 2.4, true);
        // The arc's centre is the upper end of the handle, and it spans 0.9 PI, a little less than
        // half a circle.
        ci.draw_arc(c + Vec2{3, -3}, 6, 1.05 * PI, 1.95 * PI, 8, LIGHT, 2.4, true);
    } else if (ph == "back") {
        arrow(ci, c, -1);
    } else if (ph == "out" || ph == "srv" || ph == "rally") {
        arrow(ci, c, 1);
    } else if (ph == "idle") {
        // Two bars, from -5 to -1.5 and from 1.5 to 5, leave a gap of 3 around the centre.
        for (const double left : {-5.0, 1.5}) ci.draw_rect(Rect::sized(c.x + left, c.y - 6, 3.5, 12), LIGHT);
    } else if (ph == "garrison") {
        polygon(ci, c, {{-6, -6}, {6, -6}, {6, 0}, {0, 7}, {-6, 0}});
    }
}
