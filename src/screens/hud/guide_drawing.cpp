#include "screens/hud/guide_drawing.h"

#include <array>
#include <cmath>
#include <vector>

#include "kit/sprites.h"

namespace {

constexpr Colour GOLD = Colour::hex("ffd34d"), RIM = Colour::hex("7a4a00");
constexpr Colour GROUND{0.04F, 0.07F, 0.15F, 0.9F};

double bob(double now) { return std::abs(std::sin(4 * now)) * 22; }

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
    item.draw_ring(point, 46 + 10 * pulse, {1, 0.86F, 0.3F, static_cast<float>(0.9 - 0.4 * pulse)}, 6);
    const Vec2 tip = point - Vec2{0, 52 + bob(now)};
    const std::array outline{tip,
                             tip + Vec2{-30, -40},
                             tip + Vec2{-12, -40},
                             tip + Vec2{-12, -86},
                             tip + Vec2{12, -86},
                             tip + Vec2{12, -40},
                             tip + Vec2{30, -40}};
    draw_arrow(item, outline);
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

void guide_drawing::caption(Item& item, Vec2 point, const std::string& text) {
    constexpr double SIZE = 22, BELOW = 72;
    const Font font = UI::font_title;
    const double width = font.width(text, SIZE), height = font.line_height(SIZE);
    const Vec2 at = point + Vec2{-width / 2, BELOW};
    item.draw_rect(Rect::sized(at.x - 12, at.y - 4, width + 24, height + 10), GROUND.with_alpha(0.85F));
    const Vec2 baseline = at + Vec2{0, height - 4};
    item.draw_string_outline(font, baseline, text, Item::Align::LEFT, -1, SIZE, 4, BLACK.with_alpha(0.8F));
    item.draw_string(font, baseline, text, Item::Align::LEFT, -1, SIZE, Colour::hex("ffe08a"));
}

void guide_drawing::bubble(Item& item, Vec2 point, double screen, const std::string& text,
                           const Texture& face_of) {
    constexpr double LARGEST = 20, LEAST = 15, MOST_WIDTH = 700, HEIGHT = 64, BESIDE_TEXT = 90;
    const Font font = UI::font_title;
    double size = LARGEST;
    while (size > LEAST && font.width(text, size) > MOST_WIDTH) --size;
    const double width = font.width(text, size) + 4;
    const double left = std::min(std::max(point.x + 70, 10.0), screen - width - 110);
    const Vec2 at{left, std::max(point.y - 150, 10.0)};
    const Rect box = Rect::sized(at.x, at.y, width + BESIDE_TEXT, HEIGHT);
    const Colour gold = Colour::hex("e7c46a");
    item.draw_rect(box, GROUND);
    item.draw_rect_outline(box, gold, 2);
    const Vec2 head = at + Vec2{36, 32};
    item.draw_circle(head, 26, gold);
    face(item, head, 23, face_of);
    item.draw_string(font, at + Vec2{74, 40}, text, Item::Align::LEFT, -1, size, Colour::hex("fff1cf"));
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
