#include "kingdom/areas.h"

#include <fmt/core.h>

#include <algorithm>

#include "content/world.h"

namespace {

const SpawnRules& rules() { return data().world.rings.spawn; }

Vec2 place_of(Vec2 p) { return {std::floor(p.x / rules().cell), std::floor(p.y / rules().cell)}; }

bool is_before(const SpawnArea::Square& square, Vec2 place) {
    return std::pair{square.place.y, square.place.x} < std::pair{place.y, place.x};
}

}  // namespace

int SpawnArea::quota(SpawnKey key) const {
    const SpawnZone* const zone_rules = rules().zones.find(zone);
    if (!zone_rules) return 0;
    constexpr std::array QUOTAS{&SpawnZone::camp, &SpawnZone::node, &SpawnZone::mana, &SpawnZone::ruins,
                                &SpawnZone::rally};
    return zone_rules->*QUOTAS[static_cast<std::size_t>(key)];
}

Areas::Areas(const Terrain& terrain, const FieldMask* forest) : terrain_(terrain) {
    for (const Zone zone : {RING_I, RING_II})
        for (const auto& sector : terrain.zones.sectors)
            areas_.push_back({Id(fmt::format("{}:{}", int{zone}, name_of(sector.race))), zone});
    for (int quarter = 0; quarter < 4; ++quarter)
        areas_.push_back({Id(fmt::format("{}:q{}", int{RING_III}, quarter)), RING_III});
    const int step = rules().sample;
    for (int y = step / 2; y < terrain.size(); y += step)
        for (int x = step / 2; x < terrain.size(); x += step) add_point({1.0 * x, 1.0 * y}, forest);
}

void Areas::add_point(Vec2 p, const FieldMask* forest) {
    const Vec2 middle = p + Vec2{0.5, 0.5};
    if (forest && (!forest->is_field(middle) || !forest->in_reach(middle))) return;
    const auto area = area_of(middle);
    if (!area) return;
    auto& squares = areas_[*area].squares;
    const Vec2 place = place_of(p);
    auto square = std::lower_bound(squares.begin(), squares.end(), place, is_before);
    if (square == squares.end() || square->place != place) square = squares.insert(square, {place, {}});
    square->points.push_back(p);
    ++areas_[*area].points;
}

std::optional<std::size_t> Areas::find(Id area) const {
    for (std::size_t i = 0; i < areas_.size(); ++i)
        if (areas_[i].id == area) return i;
    return {};
}

std::optional<std::size_t> Areas::area_of(Vec2 p) const {
    const Zones& zones = terrain_.zones;
    const std::size_t lands = zones.sectors.size();
    const Zone zone = zones.zone_of(p);
    if (zone == THRONE) return {};
    if (zone == RING_III) {
        const double degrees = math::mod(math::to_degrees((p - zones.center).angle()), 360);
        return 2 * lands + std::min<std::size_t>(3, math::to_int<std::size_t>(degrees / 90));
    }
    const Race race = zones.sector_of(p);
    for (std::size_t i = 0; i < lands; ++i)
        if (zones.sectors[i].race == race) return zone == RING_I ? i : lands + i;
    return {};
}

std::optional<std::size_t> Areas::find_square(std::size_t area, Vec2 place) const {
    const auto& squares = areas_[area].squares;
    const auto square = std::lower_bound(squares.begin(), squares.end(), place, is_before);
    if (square == squares.end() || square->place != place) return {};
    return static_cast<std::size_t>(square - squares.begin());
}

std::optional<std::size_t> Areas::square_of(std::size_t area, Vec2 p) const {
    return find_square(area, place_of(p));
}
