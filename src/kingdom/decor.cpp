#include "kingdom/decor.h"

#include <algorithm>

#include "base/random.h"
#include "kingdom/city_zone.h"

namespace {

std::vector<Decor> forest_decor(const FieldMask& forest, std::int64_t seed) {
    const double step = forest.w > Kingdom::SIZE + 1 ? 3 : 1.8;
    Random random(seed + 7);
    std::vector<Decor> scenery;
    for (int row = 0; row * step < forest.w; ++row)
        for (int column = 0; column * step < forest.w; ++column) {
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

}  // namespace

std::vector<Decor> decor(const Kingdom& kingdom) {
    if (const FieldMask* const forest = kingdom.forest()) return forest_decor(*forest, kingdom.seed());
    std::vector<Vec2> cities;
    for (const MapObject* city : kingdom.objects.of(ObjectKind::player)) cities.push_back(city->at());
    return scattered_decor(kingdom, 1000, cities);
}

std::vector<Decor> scattered_decor(const Kingdom& kingdom, int attempts, std::span<const Vec2> cities,
                                   std::vector<Vec2> busy) {
    constexpr double GAP = 3, FROM_WATER = 2.6;
    const auto is_near = [](Vec2 p) { return [p](Vec2 other) { return other.distance(p) < GAP; }; };
    const auto is_before_city = [&](Vec2 p) {
        return std::any_of(cities.begin(), cities.end(), [p](Vec2 city) {
            return city_zone::city_rect(city).grown(city_zone::zone_free() + 1).contains(p);
        });
    };
    Random random(kingdom.seed() + 7);
    std::vector<Decor> scenery;
    for (int attempt = 0; attempt < attempts; ++attempt) {
        const int x = random.whole(1, kingdom.size() - 2);
        const int y = random.whole(1, kingdom.size() - 2);
        const Vec2 cell{1.0 * x, 1.0 * y};
        if (std::any_of(busy.begin(), busy.end(), is_near(cell)) || is_before_city(cell)) continue;
        if (kingdom.objects.visit(cell, cell, GAP,
                                  [&](const MapObject& object) { return is_near(cell)(object.at()); }))
            continue;
        if (kingdom.terrain().water().river_dist(cell, FROM_WATER) < FROM_WATER) continue;
        busy.push_back(cell);
        const bool is_mountain = random.chance(0.15);
        scenery.push_back({cell, random.real(0.8, 1.3), is_mountain});
    }
    return scenery;
}
