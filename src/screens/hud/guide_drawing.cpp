#include "screens/hud/guide_drawing.h"

#include <array>
#include <cmath>
#include <limits>
#include <vector>

#include "kit/sprites.h"
#include "screens/shell/overlap.h"

namespace {

constexpr Colour GOLD = Colour::hex("ffd34d"), RIM = Colour::hex("7a4a00");
constexpr Colour GROUND{0.04F, 0.07F, 0.15F, 0.9F};

constexpr double SWAY = 22, ABOVE = 52, LENGTH = 86;  ///< of the arrow
constexpr double RING = 46, PULSE = 10, LINE = 6;
constexpr double CAPTION = 22;

double bob(double now) { return std::abs(std::sin(4 * now)) * SWAY; }

// The bubble.
constexpr double FACE_ROOM = 74, AFTER_TEXT = 20, HEIGHT = 64;

double letters(const std::string& text) {
    constexpr double LARGEST = 20, LEAST = 15, MOST_WIDTH = 700;
    double size = LARGEST;
    while (size > LEAST && UI::font_title.width(text, size) > MOST_WIDTH) --size;
    return size;
}

/// With its tip at the first point.
void draw_arrow(Item& item, std::span<const Vec2> outline) {
    std::vector<Vec2> shadow(outline.begin(), outline.end());
    for (Vec2& p : shadow) p += Vec2{4, 5};
    item.draw_colored_polygon(shadow, BLACK.with_alpha(0.35F));
    item.draw_colored_polygon(outline, GOLD);
    std::vector<Vec2> closed(outline.begin(), outline.end());
    closed.push_back(outline.front());
    item.draw_polyline(closed, RIM, 3, true);
}

}  // namespace

void guide_drawing::arrow_down(Item& item, Vec2 point, double now) {
    const double pulse = 0.5 + 0.5 * std::sin(5 * now);
    item.draw_ring(point, RING + PULSE * pulse, {1, 0.86F, 0.3F, static_cast<float>(0.9 - 0.4 * pulse)},
                   LINE);
    const Vec2 tip = point - Vec2{0, ABOVE + bob(now)};
    const std::array outline{tip,
                             tip + Vec2{-30, -40},
                             tip + Vec2{-12, -40},
                             tip + Vec2{-12, -LENGTH},
                             tip + Vec2{12, -LENGTH},
                             tip + Vec2{12, -40},
                             tip + Vec2{30, -40}};
    draw_arrow(item, outline);
}

Rect guide_drawing::arrow_area(Vec2 point) {
    constexpr double AROUND = RING + PULSE + LINE / 2;
    return {point.x - AROUND, point.y - ABOVE - SWAY - LENGTH, point.x + AROUND, point.y + AROUND};
}

void guide_drawing::arrow_left(Item& item, Vec2 point, double now) {
    const Vec2 tip = point + Vec2{0.6 * bob(now), 0};
    const std::array outline{tip,
                             tip + Vec2{40, 30},
                             tip + Vec2{40, 12},
                             tip + Vec2{86, 12},
                             tip + Vec2{86, -12},
                             tip + Vec2{40, -12},
                             tip + Vec2{40, -30}};
    draw_arrow(item, outline);
}

Rect guide_drawing::caption_area(Vec2 point, const std::string& text) {
    constexpr double BELOW = 72;
    const Vec2 size{UI::font_title.width(text, CAPTION), UI::font_title.line_height(CAPTION)};
    return Rect::sized(point.x - size.x / 2 - 12, point.y + BELOW - 4, size.x + 24, size.y + 10);
}

void guide_drawing::caption(Item& item, Vec2 point, const std::string& text) {
    const Rect box = caption_area(point, text);
    item.draw_rect(box, GROUND.with_alpha(0.85F));
    const Vec2 baseline{box.left + 12, box.bottom - 10};
    const Font font = UI::font_title;
    item.draw_string_outline(font, baseline, text, Item::Align::LEFT, -1, CAPTION, 4, BLACK.with_alpha(0.8F));
    item.draw_string(font, baseline, text, Item::Align::LEFT, -1, CAPTION, Colour::hex("ffe08a"));
}

Vec2 guide_drawing::bubble_size(const std::string& text) {
    return {FACE_ROOM + UI::font_title.width(text, letters(text)) + AFTER_TEXT, HEIGHT};
}

Rect guide_drawing::free_place(Vec2 point, Vec2 size, Vec2 screen, std::span<const Rect> taken) {
    constexpr double GAP = 10;
    // The nearest one touches what keeps it from the point.
    std::vector<double> lefts{point.x - size.x / 2}, tops{point.y - size.y / 2};
    for (const Rect& one : taken) {
        lefts.insert(lefts.end(), {one.left - GAP - size.x, one.right + GAP});
        tops.insert(tops.end(), {one.top - GAP - size.y, one.bottom + GAP});
    }
    Rect best;
    std::pair least{std::numeric_limits<double>::infinity(), 0.0};  // what it covers, then how far it is
    for (const double left : lefts)
        for (const double top : tops) {
            const Rect place =
                Rect::sized(math::clamp(left, GAP, std::max(GAP, screen.x - GAP - size.x)),
                            math::clamp(top, GAP, std::max(GAP, screen.y - GAP - size.y)), size.x, size.y);
            double covered = 0;
            for (const Rect& one : taken) covered += overlap(place, one);
            const std::pair cost{covered, place.center().distance(point)};
            if (cost < least) least = cost, best = place;
        }
    return best;
}

void guide_drawing::bubble(Item& item, const Rect& place, const std::string& text, const Texture& face_of) {
    const Colour gold = Colour::hex("e7c46a");
    item.draw_rect(place, GROUND);
    item.draw_rect_outline(place, gold, 2);
    const Vec2 at{place.left, place.top}, head = at + Vec2{36, HEIGHT / 2};
    item.draw_circle(head, 26, gold);
    face(item, head, 23, face_of);
    item.draw_string(UI::font_title, at + Vec2{FACE_ROOM, 40}, text, Item::Align::LEFT, -1, letters(text),
                     Colour::hex("fff1cf"));
}

void guide_drawing::face(Item& item, Vec2 centre, double radius, const Texture& face) {
    constexpr int SIDES = 24;
    constexpr Vec2 MIDDLE{0.5, 0.42};
    constexpr double REACH = 0.42;
    std::array<Vec2, SIDES> corners, uvs;
    for (int i = 0; i < SIDES; ++i) {
        const Vec2 way = Vec2::at_angle(math::TAU * i / SIDES);
        corners[static_cast<std::size_t>(i)] = centre + way * radius;
        uvs[static_cast<std::size_t>(i)] = MIDDLE + way * REACH;
    }
    item.draw_textured_polygon(corners, uvs, face);
}
