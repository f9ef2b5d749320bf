#include "server/season/event_camps.h"

#include <cassert>

#include "content/data.h"
#include "game/city/buildings.h"
#include "kingdom/city_zone.h"
#include "kingdom/new_object.h"
#include "kingdom/obstacles.h"
#include "kingdom/placement.h"

namespace {

/// Open ground that armies reach, clear of water, bridges, cities and all that stands there.
bool suits(const Kingdom& land, std::span<const Vec2> cities, Vec2 cell) {
    constexpr double MARGIN = 3, GAP = 2.5;
    const double end = land.size() - MARGIN - 1;
    if (cell.x < MARGIN || cell.y < MARGIN || cell.x > end || cell.y > end) return false;
    const Water& water = land.terrain().water();
    if (water.river_dist(cell, GAP) < GAP) return false;
    if (!water.bridge_ok(cell, obstacles::nav_r(ObjectKind::camp))) return false;
    const FieldMask* const forest = land.forest();
    if (forest &&
        !(forest->in_reach(cell) && forest->rect_field(Placement::pic_rect(ObjectKind::camp, cell))))
        return false;
    const bool is_taken =
        land.objects.visit(Rect::around(cell, cell).grown(GAP),
                           [&](const MapObject& other) { return other.at().distance(cell) < GAP; });
    return !is_taken && city_zone::zone_ok(ObjectKind::camp, cell, cities);
}

std::vector<Vec2> cities_around(const Kingdom& land, Vec2 home) {
    constexpr double FAR = 30;
    std::vector<Vec2> cities;
    for (const MapObject* const object : land.objects.near(home, FAR))
        if (object->kind == ObjectKind::player) cities.push_back(object->at());
    return cities;
}

std::optional<Vec2> find_cell(const Kingdom& land, std::span<const Vec2> cities, Vec2 home, Random& random) {
    constexpr int TRIES = 40;
    constexpr double NEAR = 7, FAR = 12;
    for (int i = 0; i < TRIES; ++i) {
        const double angle = random.real(0, math::TAU);
        const double distance = random.real(NEAR, FAR);
        const Vec2 cell = (home + Vec2::at_angle(angle) * distance).rounded();
        if (suits(land, cities, cell)) return cell;
    }
    return {};
}

}  // namespace

std::vector<Id> put_event_camps(Realm& realm, const GameState& player, const std::string& sort) {
    constexpr int LARGE_TOWN_HALL = 6;
    std::vector<int> levels{2, 2};
    if (rules::building_level(player, rules::TOWN_HALL) >= LARGE_TOWN_HALL) levels.push_back(3);

    Kingdom& land = realm.land_of(player).kingdom;
    const Vec2 home = player.home_pos();
    const std::vector<Vec2> cities = cities_around(land, home);
    Random random(hash_of(player.uid.text(), realm.now()));
    std::vector<Id> camps;
    for (const int level : levels) {
        const auto cell = find_cell(land, cities, home, random);
        if (!cell) continue;
        const Id sub(sort + '_' + std::to_string(level));
        assert(data().camp(sub));
        MapObject camp = new_object::camp(sub, level);
        camp.id = camps.emplace_back(realm.new_id("e"));
        camp.put_at(*cell);
        camp.event = true;
        land.objects.put(std::move(camp));
    }
    return camps;
}
