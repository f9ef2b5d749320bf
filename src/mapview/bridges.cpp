#include "mapview/bridges.h"

#include <array>

#include "base/hash.h"
#include "mapview/ridges.h"

void draw_bridge(Item& item, const Bridge& bridge, double tile) {
    constexpr Colour DECK = Colour::hex("7a5530"), PLANKS = Colour::hex("4e3519"),
                     RAILS = Colour::hex("3b2812");
    constexpr double ONTO_BANK = 1.04, WIDTH = 1.3;
    constexpr int PLANK_LINES = 12;
    const Vec2 along = (bridge.b - bridge.a).normalised(), side = along.normal() * (WIDTH / 2 * tile);
    const Vec2 from = (bridge.a - along * ONTO_BANK) * tile, to = (bridge.b + along * ONTO_BANK) * tile;
    std::array<Vec2, 4> deck{from + side, to + side, to - side, from - side}, shadow = deck;
    for (Vec2& corner : shadow) corner.y += 0.15 * tile;
    item.draw_colored_polygon(shadow, BLACK.with_alpha(0.25F));
    item.draw_colored_polygon(deck, DECK);
    for (int i = 0; i <= PLANK_LINES; ++i) {
        const Vec2 at = from.lerp(to, 1.0 * i / PLANK_LINES);
        item.draw_line(at + side, at - side, PLANKS, 3);
    }
    item.draw_line(from + side, to + side, RAILS, 4);
    item.draw_line(from - side, to - side, RAILS, 4);
}

namespace {

/// A path that many feet have worn. It winds, and loses itself in the grass at both ends.
void draw_pass(Item& item, const Bridge& pass, double tile) {
    constexpr int STEPS = 24;
    constexpr double BEYOND = 1.9;  // cells
    struct Layer {
        double half;  ///< cells
        Colour colour;
    };
    constexpr Layer LAYERS[] = {{0.95, {0.42F, 0.40F, 0.16F, 0.20F}},
                                {0.62, {0.47F, 0.37F, 0.20F, 0.42F}},
                                {0.40, {0.80F, 0.68F, 0.45F, 0.75F}}};
    const Vec2 along = (pass.b - pass.a).normalised(), side = along.normal();
    const Vec2 from = pass.a - along * BEYOND, to = pass.b + along * BEYOND;
    const double turn = hash_of(pass.p.x, pass.p.y) % 628 / 100.0;
    for (const Layer& layer : LAYERS) {
        ridges::Triangles triangles;
        const auto at = [&](int step, double across) {
            const double k = 1.0 * step / STEPS, ragged = 1 + 0.2 * math::sin(17 * k + 3 * turn + 2 * across);
            const double half = layer.half * ragged * math::clamp(6 * std::min(k, 1 - k) + 0.25, 0, 1);
            return (from.lerp(to, k) + side * (0.45 * math::sin(5.5 * k + turn) + across * half)) * tile;
        };
        const auto colour = [&](int step) {
            const double k = 1.0 * step / STEPS;
            return layer.colour.faded(static_cast<float>(math::clamp(4 * std::min(k, 1 - k), 0, 1)));
        };
        for (int i = 0; i < STEPS; ++i)
            for (const double way : {-1.0, 1.0}) {
                const Colour now = colour(i), next = colour(i + 1);
                const Vec2 a = at(i, 0.55 * way), b = at(i + 1, 0.55 * way);
                triangles.add(at(i, 0), at(i + 1, 0), b, now, next, next);
                triangles.add(at(i, 0), b, a, now, next, now);
                triangles.add(a, b, at(i + 1, way), now, next, next.with_alpha(0));
                triangles.add(a, at(i + 1, way), at(i, way), now, next.with_alpha(0), now.with_alpha(0));
            }
        item.draw_triangles(triangles.points, triangles.colours);
    }
}

}  // namespace

MapBridges::MapBridges(const MapStage& stage) : land_(stage.land), item_(&stage.layers.marks) {
    for (const WaterLine& line : land_.kingdom.terrain().lines())
        for (const Bridge& bridge : line.bridges)
            draw(ways_.emplace_back(Way{&bridge, line.ridge, Item(&item_)}));
}

/// Painted ground has its own worn ways, and perhaps bridges.
void MapBridges::draw(Way& way) {
    way.item.clear();
    if (paint_) {
        if (!way.is_pass && !paint_->has(*way.bridge)) draw_painted_bridge(way.item, *way.bridge, land_);
    } else if (way.is_pass) {
        draw_pass(way.item, *way.bridge, land_.tile);
    } else {
        draw_bridge(way.item, *way.bridge, land_.tile);
    }
}

void MapBridges::update(const MapFrame& frame) {
    item_.set_visible(!frame.is_far());
    if (std::exchange(paint_, frame.paint) == frame.paint) return;
    for (Way& way : ways_) draw(way);
}
