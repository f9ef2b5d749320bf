#include "screens/city/ground.h"

#include "game/city/buildings.h"
#include "screens/city/pictures.h"
#include "screens/city/race_look.h"

namespace {

using city::diamond;
using city::iso;
using city::Slot;

constexpr Colour BARE_GROUND = Colour::hex("5c8a3c");

std::array<Vec2, 4> square(Vec2 from, Vec2 to) { return diamond((from + to) / 2, to.x - from.x); }

/// The texture lies fixed in the world, whatever polygon shows it.
void draw_ground_polygon(Item& item, std::span<const Vec2> points, const Texture& texture, const Colour& tint,
                         double scale) {
    if (!texture) return item.draw_colored_polygon(points, BARE_GROUND);
    std::vector<Vec2> uvs;
    for (const Vec2 p : points) uvs.push_back(p / (texture.width() * scale));
    item.draw_textured_polygon(points, uvs, texture, tint);
}

std::array<Vec2, 4> strip(const city::Road& road, double width) {
    const Vec2 way = road.way(), side = Vec2{-way.y, way.x} * (width / 2), beyond = way * (width * 0.3);
    return {iso(road.from - beyond + side), iso(road.to + beyond + side), iso(road.to + beyond - side),
            iso(road.from - beyond - side)};
}

void draw_rope(Item& item, const std::array<Vec2, 4>& corners) {
    constexpr Colour ROPE{0.93F, 0.87F, 0.7F, 0.9F};
    constexpr Vec2 HEIGHT{0, -16}, SAG{0, 9};
    std::vector<Vec2> line;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const Vec2 from = corners[i] + HEIGHT, to = corners[(i + 1) % corners.size()] + HEIGHT;
        const Vec2 points[] = {from, from.lerp(to, 0.5) + SAG, to};
        item.draw_polyline(points, ROPE, 2.5, true);
    }
}

void draw_post(Item& item, Vec2 foot) {
    const Vec2 top = foot + Vec2{0, -22};
    item.draw_line(foot + Vec2{2, 6}, foot + Vec2{2, -20}, {0, 0, 0, 0.25F}, 6);
    item.draw_line(foot + Vec2{0, 4}, top, Colour::hex("6b4a26"), 6);
    item.draw_circle(top, 3.5, Colour::hex("c9a46a"));
}

void draw_tufts(Item& item, const Slot& slot) {
    const std::uint32_t scatter = hash_of(slot.key.text());
    const auto offset = [&](int shift) { return (scatter >> shift) % 9 / 4.5 - 1; };
    for (int i = 0; i < 7; ++i) {
        const Vec2 at = iso(slot.at + Vec2{offset(i), offset(i + 3)} * (0.8 * slot.side / 2));
        item.draw_line(at, at + Vec2{-4, -10}, {0.2F, 0.42F, 0.1F, 0.8F}, 2.5);
        item.draw_line(at, at + Vec2{4, -11}, {0.25F, 0.5F, 0.12F, 0.8F}, 2.5);
    }
}

/// What could be built here.
void draw_badge(Item& item, const Slot& slot, const Texture& building) {
    constexpr double WIDTH = 64;
    const Vec2 at = iso(slot.at + Vec2{slot.side, slot.side} / 4);
    item.draw_circle(at + Vec2{2, 4}, 40, {0, 0, 0, 0.3F});
    item.draw_circle(at, 40, Colour::hex("e7c46a"));
    item.draw_circle(at, 35, {0.05F, 0.09F, 0.2F, 0.92F});
    const double height = WIDTH * building.height() / building.width();
    item.draw_texture_rect(building, Rect::sized(at.x - WIDTH / 2, at.y - 0.56 * WIDTH, WIDTH, height));
}

void draw_empty_plot(Item& item, const GameState& game, const Slot& slot) {
    const auto corners = diamond(slot.at, slot.side);
    item.draw_colored_polygon(corners, {0.16F, 0.3F, 0.06F, 0.2F});
    draw_rope(item, corners);
    for (const Vec2 corner : corners) draw_post(item, corner);
    draw_tufts(item, slot);
    if (!city::unlocked(game, slot.key)) return;
    if (const Texture building = city::building_picture(game.race, slot.key)) draw_badge(item, slot, building);
}

}  // namespace
