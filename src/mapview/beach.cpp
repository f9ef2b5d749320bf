#include "mapview/beach.h"

#include <array>

#include "base/hash.h"
#include "base/noise.h"
#include "mapview/pictures.h"

Vec2 beach::place(const MapLand& land, int side, double along, double inside) {
    const double size = land.kingdom.size(), far = size - inside;
    const std::array<Vec2, 4> places{{{along, inside}, {far, along}, {along, far}, {inside, along}}};
    return places[static_cast<std::size_t>(side)];
}

double beach::breadth(const MapLand& land, int side, double along) {
    constexpr Noise BAYS{.seed = 61, .frequency = 0.15, .octaves = 2};
    const double size = land.kingdom.size(),
                 corner = math::clamp(1 - std::min(along, size - along) / 3, 0, 1);
    return std::max(0.15, 0.85 + 4 * BAYS.at(along, 40.0 * side)) + 0.9 * corner;
}

void beach::add_growth(const MapLand& land, const Rect& area, std::vector<Standing>& to) {
    constexpr double STEP = 0.3, WIDEST = 5;
    constexpr Colour MARRAM{0.74F, 0.92F, 0.8F};
    constexpr Noise DUNES{.seed = 62, .frequency = 0.12};
    const double size = land.kingdom.size(), far = size - WIDEST;
    const bool is_near[] = {area.top < WIDEST, far < area.right, far < area.bottom, area.left < WIDEST};
    for (int side = 0; side < 4; ++side) {
        if (!is_near[side]) continue;
        const bool runs_down = side % 2 == 1;
        const double from = runs_down ? area.top : area.left, end = runs_down ? area.bottom : area.right;
        for (int step = static_cast<int>(from / STEP); step * STEP < std::min(end, size); ++step) {
            const std::uint32_t chance = hash_of(side, step);
            const double along = step * STEP, share = chance % 1000 / 1000.0;
            // Grass stands in clumps where the sand ends; stones lie by the water.
            const bool is_stone = share < 0.06;
            if (!is_stone && share > 0.6 + 1.2 * DUNES.at(along, 50.0 * side)) continue;
            const double inside = is_stone ? 0.1 + chance / 1000 % 40 / 100.0
                                           : breadth(land, side, along) + 0.2 - chance / 1000 % 80 / 100.0;
            const Vec2 at = place(land, side, along, inside);
            if (inside < 0 || !area.contains(at)) continue;
            if (land.kingdom.terrain().water().river_dist(at, Water::BANK) < Water::BANK) continue;
            const Texture picture = map_picture(is_stone ? "wet_stones" : "dry_tuft");
            if (!picture) continue;
            const double height = (is_stone ? 0.6 : 0.8) * (0.7 + chance / 7 % 7 * 0.1) * land.tile;
            to.push_back(
                standing::upright(picture, at * land.tile, height, 0.25F, is_stone ? WHITE : MARRAM));
            to.back().outline = 0;
            to.back().shade = {-0.55 * height, -0.22 * height, 0.55 * height, 0.06 * height};
        }
    }
}
