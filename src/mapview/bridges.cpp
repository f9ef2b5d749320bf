#include "mapview/bridges.h"

#include <array>

#include "kit/gfx_textures.h"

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

/// Ground that many feet have worn, and that fades into the grass.
void draw_pass(Item& item, const Bridge& pass, double tile) {
    constexpr Colour EARTH{0.55F, 0.42F, 0.25F, 0.7F};
    const Vec2 way = pass.b - pass.a;
    const Vec2 half{0.75 * way.length() * tile, 1.1 * tile};
    item.draw_set_transform(pass.a.lerp(pass.b, 0.5) * tile, way.angle());
    for (const double part : {1.0, 0.8})
        item.draw_texture_rect(Gfx::soft(), Rect::around(half * -part, half * part), false, EARTH);
    item.draw_set_transform({});
}

}  // namespace

MapBridges::MapBridges(const MapStage& stage) : item(&stage.layers.marks) {
    const double tile = stage.land.tile;
    for (const WaterLine& line : stage.land.kingdom.terrain().lines())
        for (const Bridge& bridge : line.bridges) {
            Item& one = bridges.emplace_back(&item);
            if (line.ridge)
                draw_pass(one, bridge, tile);
            else
                draw_bridge(one, bridge, tile);
        }
}
