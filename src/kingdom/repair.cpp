/*
 * Moves objects out of two kinds of forbidden ground, the approaches of bridges and the free zones
 * of cities. Each function collects ids first and then treats them one by one, so a later object
 * already sees where earlier ones have gone. The search goes outwards in circles through
 * `nearest_cell`, with `has_room` as the common test and further ones for each case. When no cell
 * suits, the object stays and is logged, except in `make_room`, which removes it.
 */
#include "kingdom/repair.h"

#include <fmt/core.h>

#include <algorithm>

#include "base/hash.h"
#include "base/log.h"
#include "content/object_traits.h"
#include "kingdom/city_zone.h"
#include "kingdom/obstacles.h"
#include "kingdom/placement.h"

namespace repair {

namespace {

using obstacles::nav_r;

/// An angle of its own for each object, the same on every machine.
double angle_of(Id id) { return hash_of(id.text()) % 360 / 360.0 * math::TAU; }

/// The first cell that suits, on circles around `from` that grow by a cell. On each circle `turn` tells the
/// steps in their order.
template <class Turn, class Suits>
std::optional<Vec2> nearest_cell(Vec2 from, int circles, double first_angle, Turn turn, Suits suits) {
    // Circle k has 8k steps, which puts them about 0.79 cells apart on every circle, close enough
    // to leave few gaps. `from` itself is not tried as such. 24 circles make at most 2400 tests,
    // and rounding can bring up the same cell twice.
    for (int k = 1; k <= circles; ++k)
        for (int i = 0; i < 8 * k; ++i) {
            const Vec2 way = Vec2::at_angle(first_angle + math::TAU * turn(i) / (8 * k));
            const Vec2 cell = (from + way * k).rounded();
            if (suits(cell)) return cell;
        }
    return {};
}

/// What every moved object needs: room within the map, dry ground and distance to all that stands there.
bool has_room(const MapObject& object, Vec2 cell, const MapObjects& objects, const Ground& ground,
              std::span<const Busy> busy) {
    // A roaming radius of 2.5 makes the margin 6, so on a map of 256 cells x and y may run from 6
    // to 249.
    const double margin = 3 + std::ceil(object.radius), end = ground.terrain.size() - margin - 1;
    if (cell.x < margin || cell.y < margin || cell.x > end || cell.y > end) return false;
    const double own = nav_r(object.kind);
    // With radii 2 and 2.5 the centres must be at least 5 apart; with 1 and 1 the floor of 4
    // applies.
    const auto clear_of = [&](Vec2 place, double radius) {
        return cell.distance(place) >= std::max(4.0, own + radius + 0.5);
    };
    if (!std::all_of(busy.begin(), busy.end(), [&](const Busy& b) { return clear_of(b.at, b.radius); }))
        return false;
    if (ground.terrain.water().river_dist(cell, 3) < 3) return false;
    if (ground.forest && (!ground.forest->in_reach(cell) ||
                          !ground.forest->rect_field(Placement::pic_rect(object.kind, cell))))
        return false;
    constexpr double FAR = 10;  // no two obstacles need more
    const auto around = objects.near(cell, FAR);
    // The object is known by its address and so does not block itself. Callers must therefore pass
    // the one that is in `objects`, not a copy.
    return std::all_of(around.begin(), around.end(), [&](const MapObject* other) {
        return other == &object || !obstacles::is_kind(other->kind) ||
               clear_of(other->at(), nav_r(other->kind));
    });
}

void move(MapObjects& objects, Id id, Vec2 cell) {
    objects.change(id, [cell](MapObject& object) { object.put_at(cell); });
}

/// Cities from left to right, so that those near a point stand together.
class CityRow {
  public:
    explicit CityRow(std::span<const Vec2> cities) : row_(cities.begin(), cities.end()) {
        std::stable_sort(row_.begin(), row_.end(), left_of);
    }
    // Only x is compared: for p.x = 100 this gives the cities with x from 68 to 132, both
    // included, however far away they are in y. The span points into `row_` and is good only as
    // long as this object lives.
    std::span<const Vec2> near(Vec2 p) const {
        constexpr double FAR = 32;  // no free zone reaches as far
        const auto from = std::lower_bound(row_.begin(), row_.end(), p - Vec2{FAR, 0}, left_of);
        return {from, std::upper_bound(from, row_.end(), p + Vec2{FAR, 0}, left_of)};
    }

  private:
    static bool left_of(Vec2 a, Vec2 b) { return a.x < b.x; }

    std::vector<Vec2> row_;
};

// The ids are gathered beforehand because the callers change `objects` while they go through them.
std::vector<Id> ids_of(const MapObjects& objects, auto wanted) {
    std::vector<Id> ids;
    for (const MapObject& object : objects)
        if (wanted(object.kind)) ids.push_back(object.id);
    return ids;
}

// For the log: "k12 camp", "(104, 97)".
std::string told(const MapObject& object) {
    return fmt::format("{} {}", object.id.text(), name_of(object.kind));
}
std::string told(Vec2 cell) { return fmt::format("({:.0f}, {:.0f})", cell.x, cell.y); }

/// The nearest place outside all free zones, at most `reach` cells away, for an object that stands in one. On
/// a ring map it stays in its zone and its race's land.
std::optional<Vec2> place_outside(const MapObject& object, const CityRow& cities, const MapObjects& objects,
                                  const Ground& ground, std::span<const Busy> busy, int reach) {
    const Vec2 from = object.at();
    const std::span<const Vec2> near = cities.near(from);
    // There must be a city in `near`, or there is nothing to dereference. That is why the `cities`
    // given to `make_room` have to include the city to come.
    const Vec2 city = *std::min_element(near.begin(), near.end(), [from](Vec2 a, Vec2 b) {
        return (a - from).length_squared() < (b - from).length_squared();
    });
    // Standing on the city itself gives no direction, so the id supplies one.
    const double away = from.distance(city) < 0.01 ? angle_of(object.id) : (from - city).angle();
    // Straight away from the city first, then more and more to both sides.
    const auto to_both_sides = [](int i) { return i % 2 ? (i + 1) / 2 : -(i / 2); };

    const Water& water = ground.terrain.water();
    const Zones& zones = ground.terrain.zones;
    const auto same_land = [&, zone = zones.zone_of(from), race = zones.sector_of(from)](Vec2 to) {
        return zones.zone_of(to) == zone && zones.sector_of(to) == race;
    };
    // `to_both_sides` turns steps 0, 1, 2, 3, 4 into 0, 1, -1, 2, -2. On the first circle that is
    // 0, 45, -45, 90 and -90 degrees off the straight way out.
    return nearest_cell(from, reach, away, to_both_sides, [&](Vec2 to) {
        if (!city_zone::zone_ok(object.kind, to, cities.near(to), object.radius)) return false;
        if (!has_room(object, to, objects, ground, busy)) return false;
        if (object.kind != ObjectKind::roam && !water.bridge_ok(to, nav_r(object.kind))) return false;
        if (object.radius > 0 && !city_zone::roam_ok(to, object.radius, water, {}, 0)) return false;
        return same_land(to);
    });
}

}  // namespace

std::vector<Id> fix_bridges(MapObjects& objects, const Ground& ground, std::span<const Busy> busy,
                            std::span<const Vec2> cities) {
    const Water& water = ground.terrain.water();
    const CityRow row(cities);
    std::vector<Id> moved;
    for (const Id id : ids_of(objects, obstacles::is_kind)) {
        const MapObject& object = *objects.find(id);
        const Vec2 from = object.at().rounded();
        const double radius = nav_r(object.kind);
        if (water.bridge_ok(from, radius)) continue;
        if (traits_of(object.kind).is_city) {
            logs::info("WorldGen: {} {} у моста ({:.1f} кл. до подхода) — не переносится", told(object),
                       told(from), water.bridge_dist(from));
            continue;
        }
        const auto in_order = [](int i) { return i; };
        // Each object starts at the angle of its own id and goes round one way, so those crowded
        // at one bridge tend to part in different directions.
        const auto cell = nearest_cell(from, 24, angle_of(id), in_order, [&](Vec2 to) {
            if (!has_room(object, to, objects, ground, busy) || !water.bridge_ok(to, radius)) return false;
            // Leaving the bridge must not end in the free zone of a city, which matters only for
            // the kinds that are kept out of one.
            return !city_zone::is_kept_out(object.kind) || city_zone::zone_ok(object.kind, to, row.near(to));
        });
        if (!cell) {
            logs::info("WorldGen: {} {} у моста — свободного места рядом нет", told(object), told(from));
            continue;
        }
        logs::info("WorldGen: {} у моста перенесён {} → {}", told(object), told(from), told(*cell));
        move(objects, id, *cell);
        moved.push_back(id);
    }
    return moved;
}

void make_room(MapObjects& objects, const Ground& ground, Vec2 city, std::span<const Vec2> cities) {
    constexpr double FAR = 30;
    constexpr int REACH = 10;
    // Only the zone of the new city decides who has to go; the place found for each is then tested
    // against all the cities in `row`.
    std::vector<Id> in_way;
    for (const MapObject* const object : objects.in(Rect::around(city, city).grown(FAR)))
        if (city_zone::is_kept_out(object->kind) &&
            !city_zone::zone_ok(object->kind, object->at(), std::array{city}, object->radius))
            in_way.push_back(object->id);
    const CityRow row(cities);
    for (const Id id : in_way) {
        const auto cell = place_outside(*objects.find(id), row, objects, ground, {}, REACH);
        if (cell)
            move(objects, id, *cell);
        else
            objects.remove(id);
    }
}

ZoneFix fix_city_zone(MapObjects& objects, const Ground& ground, std::span<const Vec2> cities,
                      std::span<const Id> in_use, std::span<const Busy> busy, bool quiet) {
    constexpr int REACH = 30;
    ZoneFix fix;
    const CityRow row(cities);
    for (const Id id : ids_of(objects, city_zone::is_kept_out)) {
        const MapObject& object = *objects.find(id);
        const Vec2 from = object.at();
        if (city_zone::zone_ok(object.kind, from, row.near(from), object.radius)) continue;
        // Use is asked about first: for such an object no place is even looked for, and the caller
        // learns of it through `pending`.
        if (std::find(in_use.begin(), in_use.end(), id) != in_use.end()) {
            fix.pending.push_back(id);
        } else if (const auto cell = place_outside(object, row, objects, ground, busy, REACH)) {
            if (!quiet)
                logs::info("WorldGen: {} из свободной зоны города перенесён {} → {}", told(object),
                           told(from), told(*cell));
            move(objects, id, *cell);
            fix.moved.push_back(id);
        } else {
            // This is logged even when `quiet` is set, which silences only the moves.
            logs::info("WorldGen: {} {} в свободной зоне города — места рядом нет", told(object), told(from));
            fix.stuck.push_back(id);
        }
    }
    return fix;
}

}  // namespace repair
