#pragma once

#include "kingdom/field_mask.h"
#include "kingdom/objects.h"
#include "kingdom/terrain.h"

/// Moves objects away from where none may stand, each to the nearest place that suits it.
namespace repair {

/// Ground that is taken by something other than an object, such as the city of the offline game.
struct Busy {
    Vec2 at;
    double radius = 0;
};

/// The ground on which to look. With a forest, objects move only to open land that armies can reach.
struct Ground {
    Ground(const Terrain& on, const FieldMask* with = nullptr) : terrain(on), forest(with) {}

    const Terrain& terrain;
    const FieldMask* forest;
};

/// Clears the approaches of bridges. Cities stay where they are. Answers what it moved.
std::vector<Id> fix_bridges(MapObjects& objects, const Ground& ground, std::span<const Busy> busy = {},
                            std::span<const Vec2> cities = {});

/// Clears the free zone of a city that is about to come. What finds no other place nearby is removed.
/// `cities` has that one, too.
void make_room(MapObjects& objects, const Ground& ground, Vec2 city, std::span<const Vec2> cities);

struct ZoneFix {
    std::vector<Id> moved;
    std::vector<Id> pending;  ///< in a zone, but in use
    std::vector<Id> stuck;    ///< in a zone, and no other place is free
};
/// Clears the free zones of the cities. Objects in use stay until a later time.
ZoneFix fix_city_zone(MapObjects& objects, const Ground& ground, std::span<const Vec2> cities,
                      std::span<const Id> in_use = {}, std::span<const Busy> busy = {}, bool quiet = false);

}  // namespace repair
