/*
 * Lays out the map of a war season and finds room on it for cities. An empty land is made from a
 * seed, then the holy places and the forts are put on it; both go through the same search for dry
 * ground and share one list of taken places, which keeps them apart. For a city the search goes
 * outwards from its camp's fort and only returns a cell, without changing the map. It passes over
 * objects that may be cleared away, so make_room() has to follow for the cell that is chosen.
 */
#include "server/war/war_map.h"

#include "game/city/troops.h"
#include "game/season/war.h"
#include "kingdom/city_zone.h"
#include "kingdom/obstacles.h"
#include "kingdom/repair.h"

namespace {

using obstacles::nav_r;

/// The nearest dry place around a point that is clear of those taken before.
Vec2 dry_place(const Kingdom& land, Vec2 point, std::vector<Vec2>& taken) {
    // Rings grow by one cell and are tried in twelve directions, so the first hit is the nearest
    // only on this raster. Ring 3, way 3 is the cell 3 away at 90 degrees; ring 0 is the point
    // itself.
    constexpr int RINGS = 30, WAYS = 12;
    constexpr double EDGE = 8, BANK = 4, APART = 8;
    const Water& water = land.terrain().water();
    // Cells count from 0, so 8 stay free at the far edge too: a land of 200 ends at 191 here.
    const double last = land.size() - EDGE - 1;
    const auto suits = [&](Vec2 cell) {
        return cell.x >= EDGE && cell.y >= EDGE && cell.x <= last && cell.y <= last &&
               water.river_dist(cell, BANK) >= BANK && water.bridge_ok(cell, nav_r(ObjectKind::shrine)) &&
               std::ranges::none_of(taken, [cell](Vec2 other) { return other.distance(cell) < APART; });
    };
    for (int ring = 0; ring < RINGS; ++ring)
        for (int i = 0; i < WAYS; ++i) {
            const Vec2 cell = (point + Vec2::at_angle(math::TAU * i / WAYS) * ring).rounded();
            if (suits(cell)) return taken.emplace_back(cell);
        }
    // Nothing suits within 29 cells: the point is used as it is, so that no holy place or fort is
    // left out.
    return taken.emplace_back(point.rounded());
}

/// Whose fort is nearest. Near the home kingdom's nobody holds anything yet.
Id first_owner(Vec2 place) {
    const auto& camps = war::camps();
    const auto nearest = std::ranges::min_element(
        camps, {}, [place](const war::Camp& camp) { return camp.base.distance(place); });
    // This relies on the home kingdom's camp being the first in war::camps().
    return nearest == camps.begin() ? war::nobody() : nearest->id;
}

MapObject holy_place(std::size_t number, Vec2 cell, std::int64_t now) {
    constexpr double STRONGER = 1.6;
    const war::Place& place = war::places().at(number);
    const bool is_altar = number == 0;
    MapObject shrine{.id = Id("w" + std::to_string(number + 1)),
                     .kind = ObjectKind::shrine,
                     .sub = is_altar ? "altar" : "shrine",
                     .level = place.level};
    shrine.put_at(cell);
    shrine.name = place.name;
    shrine.bonus = place.bonus;
    shrine.bonus_text = place.bonus_text;
    // Goes by the cell that was found, not by the one wished for, and must be set before the guard
    // is chosen below.
    shrine.owner = is_altar ? war::nobody() : first_owner(cell);
    shrine.since = now;
    shrine.garrison = war::neutral_guard(place.level);
    if (shrine.owner != war::nobody()) {
        shrine.garrison = war::owners_guard(place.level);
        // An owner's guard of 100 becomes 160 here; neutral guards keep their numbers.
        for (auto& [troop, count] : shrine.garrison) count = math::round(count * STRONGER);
    }
    return shrine;
}

}  // namespace

std::unique_ptr<Land> war_map::land(std::int64_t seed) {
    return std::make_unique<Land>(seed, Kingdom::WAR_SIZE, 1);
}

void war_map::found(Kingdom& land, std::int64_t now) {
    constexpr double FROM_ALTAR = 58, FIRST_WAY = 15;
    std::vector<Vec2> taken;
    for (std::size_t number = 0; number < war::places().size(); ++number) {
        // Number 1 stands at 15 degrees, number 2 at 75, number 6 at 315. The cast comes before
        // the subtraction, since an unsigned 0 - 1 would wrap around.
        const double way = math::to_radians(FIRST_WAY + 60 * (static_cast<double>(number) - 1));
        const Vec2 wanted = land.center() + (number == 0 ? Vec2{} : Vec2::at_angle(way) * FROM_ALTAR);
        land.objects.put(holy_place(number, dry_place(land, wanted, taken), now));
    }
    for (const war::Camp& camp : war::camps()) {
        MapObject fort{.id = Id("wf_" + std::string(camp.id.text())),
                       .kind = ObjectKind::fort,
                       .sub = camp.id,
                       .level = 0,
                       .race = camp.race,
                       .name = camp.name};
        // Forts come after the holy places and use the same list, so it is the fort that gives way
        // when both want one spot.
        fort.put_at(dry_place(land, camp.base, taken));
        // fort() searches by owner, so a fort without it would not be found.
        fort.owner = camp.id;
        land.objects.put(std::move(fort));
    }
}

const MapObject* war_map::fort(const Kingdom& land, Id camp) {
    const auto& forts = land.objects.of(ObjectKind::fort);
    const auto found = std::ranges::find(forts, camp, &MapObject::owner);
    return found == forts.end() ? nullptr : *found;
}

std::optional<Vec2> war_map::city_place(const Realm& realm, Id camp) {
    constexpr int NEAREST = 7;
    constexpr double EDGE = 10, BANK = 3.5, NEAR = 9, FAR = 20;
    const Kingdom& land = realm.war->kingdom;
    // The caller makes sure that there is a war map and that this camp has a fort on it.
    const Vec2 middle = fort(land, camp)->at();
    const Water& water = land.terrain().water();
    const double last = land.size() - EDGE - 1;
    const auto has_neighbour = [&](Vec2 cell) {
        const Rect city = city_zone::city_rect(cell);
        return land.objects.visit(Rect::around(cell, cell).grown(NEAR), [&](const MapObject& object) {
            return object.kind == ObjectKind::player &&
                   city_zone::rect_gap(city, city_zone::city_rect(object.at())) < city_zone::zone_free();
        });
    };
    const auto is_taken = [&](Vec2 cell) {
        return land.objects.visit(Rect::around(cell, cell).grown(FAR), [&](const MapObject& object) {
            // What is kept out of city zones and not needed now does not block a cell, as
            // make_room() can clear it.
            const bool stays = !city_zone::is_kept_out(object.kind) || realm.is_needed(object.id);
            return stays && !city_zone::zone_ok(object.kind, object.at(), std::array{cell}, object.radius);
        });
    };
    // Square after square around the fort.
    for (int reach = NEAREST; reach < land.size(); ++reach)
        for (const Vec2 side : {Vec2{0, -1}, Vec2{1, 0}, Vec2{0, 1}, Vec2{-1, 0}})
            for (int i = -reach; i < reach; ++i) {
                // Each side takes 2 * reach cells and leaves its last corner to the next side: 56
                // cells at reach 7. Nearness is by squares, so a corner of one square comes before
                // the middle of the next.
                const Vec2 cell = middle + side * reach + side.normal() * i;
                if (cell.x < EDGE || cell.y < EDGE || cell.x > last || cell.y > last) continue;
                // The look at the widest area comes last, for cells that have passed all else.
                if (!has_neighbour(cell) && water.river_dist(cell, BANK) >= BANK &&
                    water.bridge_ok(cell, nav_r(ObjectKind::player)) && !is_taken(cell))
                    return cell;
            }
    return {};
}

void war_map::make_room(Kingdom& land, Vec2 city) {
    std::vector<Vec2> cities{city};
    for (const MapObject* const other : land.objects.of(ObjectKind::player)) cities.push_back(other->at());
    repair::make_room(land.objects, land.terrain(), city, cities);
}
