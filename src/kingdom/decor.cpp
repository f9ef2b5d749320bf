#include "kingdom/decor.h"

#include <algorithm>

#include "base/random.h"
#include "kingdom/city_zone.h"

namespace {

std::vector<Decor> forest_decor(const FieldMask& forest, std::int64_t seed) {
    const double step = forest.width > Kingdom::SIZE + 1 ? 3 : 1.8;
    Random random(seed + 7);
    std::vector<Decor> scenery;
    for (int row = 0; row * step < forest.width; ++row)
        for (int column = 0; column * step < forest.width; ++column) {
            const double x = column * step + random.real(0, 0.8 * step);
            const double y = row * step + random.real(0, 0.8 * step);
            const FieldMask::Kind kind = forest.kind_at({x, y});
            if (kind == FieldMask::FIELD) continue;
            const bool is_mountain = kind == FieldMask::ROCKS;
            const double scale = is_mountain ? random.real(0.5, 0.75) : random.real(0.75, 1);
            scenery.push_back({{x, y}, scale, is_mountain});
        }
    return scenery;
}

constexpr double GAP = 3, FROM_WATER = 2.6;

Rect free_ground(Vec2 city) { return city_zone::city_rect(city).grown(city_zone::zone_free() + 1); }

}  // namespace

std::vector<Decor> decor(const Kingdom& kingdom) {
    if (const FieldMask* const forest = kingdom.forest()) return forest_decor(*forest, kingdom.seed());
    return scattered_decor(kingdom, 1000);
}

std::vector<Decor> scattered_decor(const Kingdom& kingdom, int attempts, std::vector<Vec2> busy) {
    Random random(kingdom.seed() + 7);
    std::vector<Decor> scenery;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        const int x = random.whole(1, kingdom.size() - 2);
        const int y = random.whole(1, kingdom.size() - 2);
        const Vec2 cell{1.0 * x, 1.0 * y};
        if (std::ranges::any_of(busy, [cell](Vec2 other) { return other.distance(cell) < GAP; })) continue;
        if (kingdom.terrain().water().river_dist(cell, FROM_WATER) < FROM_WATER) continue;
        busy.push_back(cell);
        const bool is_mountain = random.chance(0.15);
        scenery.push_back({cell, random.real(0.8, 1.3), is_mountain});
    }
    return scenery;
}

bool has_room(const Kingdom& kingdom, const Decor& piece) {
    if (kingdom.forest()) return true;
    const Rect ground = free_ground({});
    const double reach = std::max({GAP, ground.right, ground.bottom, -ground.left, -ground.top});
    return !kingdom.objects.visit(
        Rect::around(piece.at, piece.at).grown(reach), [&](const MapObject& object) {
            return object.at().distance(piece.at) < GAP ||
                   (object.kind == ObjectKind::player && is_before_city(object.at(), piece.at));
        });
}

bool is_before_city(Vec2 city, Vec2 p) { return free_ground(city).contains(p); }
