#include "nav/router.h"

#include <algorithm>

#include "content/data.h"
#include "content/game.h"
#include "content/object_traits.h"
#include "kingdom/gates.h"
#include "nav/avoid_cities.h"
#include "nav/city_edge.h"
#include "nav/cut.h"
#include "nav/fight_spot.h"

using city_edge::in_city_edge;

namespace {

constexpr double STRAIGHT_ON = 3;  ///< degrees that count as no turn
constexpr double SAME = 0.01;      ///< so near two places are one
constexpr double INSIDE = -0.3;    ///< who stands so deep behind a city's border is inside

bool contains(std::span<const Id> ids, Id id) { return std::ranges::find(ids, id) != ids.end(); }

/// Puts a place before a way, or instead of its first point where that lies on the straight way from there.
void begin_at(std::vector<Vec2>& way, Vec2 place, double off = std::numeric_limits<double>::infinity()) {
    // A lone point is never replaced, as no way leads on from it. `off` limits how far the first
    // point may lie from the new first leg; left out, only the turn counts.
    const bool is_passed = way.size() > 1 && geometry::turn_degrees(place, way[0], way[1]) < STRAIGHT_ON &&
                           geometry::segment_distance(way[0], place, way[1]) <= off;
    if (is_passed)
        way[0] = place;
    else
        way.insert(way.begin(), place);
}

/// From the place at the wall where the way leaves the city's border.
void begin_at_wall(const CityPicture& city, std::vector<Vec2>& way) {
    // The narrow 0.03 matters: with 2 cells from wall to border, a turn just under 3 degrees can
    // still shift a long first leg by about 0.1 there.
    const Vec2 wall = city_wall::wall_spot(city, way.front());
    if (wall.distance(way.front()) > 0.05 && !in_city_edge(way.front(), city.at, INSIDE))
        begin_at(way, wall, 0.03);
}

/// Whether somebody who steps aside would have to go all around the city.
bool leads_around(std::span<const Vec2> aside, std::span<const Vec2> straight) {
    // The fixed 12 spares short ways: 10 cells may become 25, while 100 may become 142.
    return geometry::length(aside) > 1.3 * geometry::length(straight) + 12;
}

std::vector<Vec2> reversed(std::vector<Vec2> way) {
    std::ranges::reverse(way);
    return way;
}

}  // namespace

bool Router::is_at_home(Vec2 p) const { return who_.home && who_.home->distance(p) <= 6; }

std::vector<Vec2> Router::cities_near(Vec2 p, double reach) const {
    std::vector<Vec2> cities;
    kingdom().objects.visit(Rect::around(p, p).grown(reach), [&](const MapObject& object) {
        if (object.kind == ObjectKind::player && object.at().distance(p) <= reach)
            cities.push_back(object.at());
    });
    // The player's own city counts even when the map yields no city in reach. As it only joins an
    // empty list, it can't appear twice.
    if (cities.empty() && who_.home && who_.home->distance(p) <= reach) cities.push_back(*who_.home);
    return cities;
}

std::string Router::ring_block_to(Vec2 from, Vec2 to, const MapObject* target) const {
    const Terrain& terrain = kingdom().terrain();
    if (!terrain.is_ring()) return {};
    const Zone start = terrain.zones.zone_of(from);
    const bool is_gate = target && target->kind == ObjectKind::gate;
    // The zone from which a gate is approached depends on where the army starts, so the gate's own
    // place isn't looked up.
    const Zone end = is_gate ? gates::approach_zone(*target, start) : terrain.zones.zone_of(to);
    const auto barrier = gates::ring_block(kingdom(), who_.alliance, now_, start, end);
    return barrier ? barrier->text : std::string();
}

Route Router::march_route(Vec2 from, Vec2 to, std::span<const Id> free) {
    // Only a way that leaves the city gets this: the search starts at the border beyond the wall,
    // and the place at the wall then goes in front, or replaces the border point if the way hardly
    // turns there.
    if (who_.home && in_city_edge(from, *who_.home, INSIDE) && !in_city_edge(to, *who_.home, INSIDE)) {
        const CityPicture city = city_spr_at(*who_.home);
        if (city_wall::at_wall(city, from)) {
            Route route = search(city_wall::edge_of_wall(city, from), to, free);
            begin_at(route.points, from);
            return route;
        }
    }
    return search(from, to, free);
}

// The trip holds `free` as a view, so the caller's ids have to outlive it.
Router::Trip Router::plan(Vec2 from, Vec2 to, std::span<const Id> free) const {
    Trip trip{from, to, free};
    if (goes_home_) return trip;
    trip.shut = gates::shut_ids(kingdom(), who_.alliance, now_, std::array{from}, free);
    const bool to_gate = std::ranges::any_of(free, [this](Id id) {
        const MapObject* const object = kingdom().objects.find(id);
        return object && object->kind == ObjectKind::gate;
    });
    // A gate among the free objects lifts the bar, and so does having no shut gate at all.
    trip.is_barred = !trip.shut.empty() && !to_gate && !ring_block_to(from, to).empty();
    return trip;
}

FoundWay Router::find(const Trip& trip, WayOptions options) {
    // Gates stop those who fly as well.
    const Terrain& terrain = kingdom().terrain();
    // With some gate shut, a flyer who changes zones is searched for like one on foot. Within one
    // zone he still flies.
    const bool minds_gates = !trip.shut.empty() && terrain.is_ring() &&
                             terrain.zones.zone_of(trip.from) != terrain.zones.zone_of(trip.to);
    options.flies = who_.flies && !minds_gates;
    options.free = trip.free;
    return grid_.find(trip.from, trip.to, options);
}

// An empty result means a barred ring or a failed search alike. Callers then go on to their next
// candidate and keep the way they have.
std::vector<Vec2> Router::clean_way(Vec2 from, Vec2 to, std::span<const Id> free) {
    const Trip trip = plan(from, to, free);
    return trip.is_barred ? std::vector<Vec2>() : find(trip, {.shut = trip.shut, .exact = true}).points;
}

// The order of tries decides what the route is worth: first with shut gates closed, or with gates
// ignored if a ring is barred; then home without gates; then with `all`, then `soft`, and last a
// route marked as not found. Each try overwrites the points, and a later one runs only while they
// are empty.
Route Router::search(Vec2 from, Vec2 to, std::span<const Id> free) {
    const Trip trip = plan(from, to, free);
    Route route;
    const auto found = [&](const WayOptions& options) {
        FoundWay way = find(trip, options);
        route.points = std::move(way.points), route.partial = way.partial;
        return !route.points.empty();
    };
    // Maps without forest have no stand-ins: there armies go straight on.
    const Ground& ground = grid_.ground();
    // The assignment is meant: the flag becomes true only if this try gave points. Without forest
    // the search doesn't even run.
    const auto stands_in = [&](const WayOptions& options) {
        return route.fallback = ground.has_forest() && found(options);
    };
    if (!trip.is_barred)
        found({.shut = trip.shut});
    else if (stands_in({}))
        route.fallback = !is_at_home(to);
    const bool is_home = who_.home && to.distance(*who_.home) <= SAME;
    if (route.points.empty() && !trip.shut.empty() && is_home) found({});
    if (route.points.empty()) stands_in({.all = true});

    const bool minds_forest = ground.has_forest() && !who_.flies && !is_at_home(to);
    if (!route.points.empty()) {
        // Only a mere point is checked for forest, not an object. The look at the last but one
        // point relies on a partial way having at least two.
        const bool to_point = free.empty() || free.back().empty();
        const auto ends_in_forest = [&] {
            return ground.in_forest(to) ||
                   (route.partial && ground.forest_between(route.points.end()[-2], to));
        };
        if (minds_forest && to_point && ends_in_forest()) route.fallback = route.forest = true;
        return route;
    }
    // Reached only without any points. Success here still counts as found, but never as clean.
    if (minds_forest) {
        route.fallback = route.forest = true;
        if (found({.soft = true, .near_r = 12})) return route;
    }
    // Nothing leads there. Who has to go all the same minds water, rock and cities as far as he can.
    route.found = false;
    // The points must not stay empty, so the straight line is the last resort; a flyer gets it at
    // once.
    if (who_.flies || !found({.all = true})) route.points = {from, to};
    avoid_cities(kingdom(), who_.uid, who_.flies, route.points, route.thru);
    return route;
}

Route Router::exit_edge(Route route, std::span<const Id> free) {
    if (route.points.size() < 2) return route;
    const CityPicture city = city_spr_at(route.points.front());
    const Vec2 to = route.points.back();
    std::vector<Vec2>& way = route.points;
    // city_edge_path() works on the end of a way, so the route is turned round for it and then
    // back.
    way = reversed(city_edge::city_edge_path(reversed(std::move(way))));
    for (const Vec2 spot : edge_points(city, way.front() - city.at, free)) {
        if (spot.distance(way.front()) <= SAME || !route.is_clean()) break;
        // The first step, from the wall to this spot, would lead over water.
        if (water().crosses(city_wall::wall_spot(city, spot), spot)) continue;
        std::vector<Vec2> other = clean_way(spot, to, free);
        if (other.empty() || leads_around(other, way)) continue;
        way = std::move(other);
        break;
    }
    begin_at_wall(city, way);
    return route;
}

// The traveller must have a home. The single point returned for an army already at the border
// tells the caller that there is nothing left to walk.
std::vector<Vec2> Router::home_path(Vec2 from, std::span<const Id> free) {
    const CityPicture city = city_spr_at(*who_.home);
    if (in_city_edge(from, city.at, 0.05)) return {from};
    // Holds for the searches below and must be cleared again before returning, or later routes
    // would ignore shut gates, too.
    goes_home_ = true;
    const Route route = march_route(from, city.at, free);
    std::vector<Vec2> way = city_edge::city_edge_path(route.points);
    for (const Vec2 spot : edge_points(city, way.back() - city.at)) {
        // The same choice as in exit_edge(), made at the far end of the way.
        if (spot.distance(way.back()) <= SAME || !route.is_clean()) break;
        if (water().crosses(city_wall::wall_spot(city, spot), spot)) continue;
        std::vector<Vec2> other =
            from.distance(spot) <= 0.05 ? std::vector{from} : clean_way(from, spot, free);
        if (other.empty() || leads_around(other, way)) continue;
        way = std::move(other);
        break;
    }
    goes_home_ = false;
    // begin_at_wall() works on the first point, so the way is turned round for it and then back.
    way = reversed(std::move(way));
    begin_at_wall(city, way);
    return reversed(std::move(way));
}

// Tries directions degree by degree to both sides, so the smallest turns come first. Spots with
// room at the wall precede crowded ones, and those at a gate come last: 2, 3 and 4 of them give 2,
// 3 and 1. The result is never empty; if nothing is free, it holds the spot straight ahead, even
// though that is taken.
std::vector<Vec2> Router::edge_points(const CityPicture& city, Vec2 way, std::span<const Id> free) const {
    constexpr std::size_t MOST = 6;
    constexpr double NEAR = 14;
    const CityEdge& edge = data().game.kingdom.city_edge;
    const std::vector<const MapObject*> near = kingdom().objects.near(city.at, NEAR);
    const std::vector<Vec2> busy = edge_busy(city), taken = wall_busy(city.at);
    const Vec2 straight = direction({}, way);
    const int most_turn = std::min(180, math::to_int(edge.turn_deg + 0.001));

    std::vector<Vec2> spots, crowded, at_gate;
    for (int turn = 0; turn <= most_turn && spots.size() < MOST; ++turn)
        for (const int side : {1, -1}) {
            // At 0 and 180 degrees both sides are one direction, which would list its spot twice.
            if ((side < 0 && turn % 180 == 0) || spots.size() == MOST) continue;
            const Vec2 aside = straight.rotated(math::to_radians(side * turn));
            const Vec2 spot = city.at + aside * city_edge::city_edge_r(aside);
            if (!edge_spot_free(spot, city.at, free, near, busy)) continue;
            const Vec2 wall = city_wall::wall_spot(city, spot);
            const bool is_crowded =
                std::ranges::any_of(taken, [&](Vec2 other) { return other.distance(wall) < edge.wall_sep; });
            (city_wall::on_gate(city, wall) ? at_gate : is_crowded ? crowded : spots).push_back(spot);
        }
    spots.insert(spots.end(), crowded.begin(), crowded.end());
    spots.insert(spots.end(), at_gate.begin(), at_gate.end());
    if (spots.size() > MOST) spots.resize(MOST);
    if (spots.empty()) spots.push_back(city.at + straight * city_edge::city_edge_r(straight));
    return spots;
}

bool Router::edge_spot_free(Vec2 p, Vec2 city, std::span<const Id> free,
                            std::span<const MapObject* const> near, std::span<const Vec2> busy) const {
    const GameTable& game = data().game;
    const Rect squad = game.kingdom.city_edge.squad.grown(game.kingdom.city_edge.gap);
    const auto overlaps = [&](Vec2 other) {
        // Both squads have the same size, so they overlap when their middles are less than one
        // width and one height apart.
        return std::abs(p.x - other.x) < squad.width() && std::abs(p.y - other.y) < squad.height();
    };
    if (std::ranges::any_of(busy, overlaps)) return false;
    // Objects that the army may enter and the city itself don't count. Another one spoils the spot
    // by its picture, whether or not it is an obstacle, or by its radius plus 0.15 if it is one
    // now.
    return std::ranges::none_of(near, [&](const MapObject* object) {
        const double distance = object->at().distance(p);
        if (contains(free, object->id) || distance > 7) return false;
        if (object->kind == ObjectKind::player && object->at().distance(city) <= 0.3) return false;
        const Rect picture = fight_spot::obj_pic_box(*object);
        if (!picture.empty() && picture.overlaps(squad.moved(p))) return true;
        const auto radius = game.nav.r[object->kind];
        return radius && object->is_obstacle(now_) && distance < *radius + 0.15;
    });
}

// Moves armies to where they would stand on the border, because edge_points() compares spots
// there. One at the wall counts where it steps out, another inside is projected outwards from the
// middle, and one beyond the border stays where it is.
std::vector<Vec2> Router::edge_busy(const CityPicture& city) const {
    std::vector<Vec2> busy;
    for (const Vec2 place : who_.standing) {
        if (place.distance(city.at) > 9) continue;
        if (!in_city_edge(place, city.at, 0.3)) {
            busy.push_back(place);
        } else if (city_wall::at_wall(city, place)) {
            busy.push_back(city_wall::edge_of_wall(city, place));
        } else {
            const Vec2 way = direction(city.at, place);
            busy.push_back(city.at + way * city_edge::city_edge_r(way));
        }
    }
    return busy;
}

// Gives the places at the wall itself, not on the border: edge_points() holds them against wall
// spots to tell which are crowded.
std::vector<Vec2> Router::wall_busy(Vec2 city) const {
    std::vector<Vec2> busy;
    std::ranges::copy_if(who_.at_walls, std::back_inserter(busy), [city](Vec2 place) {
        return place.distance(city) <= 6 && in_city_edge(place, city, 0.3);
    });
    return busy;
}

Route Router::edge_path_to(Route route, const MapObject& target, std::span<const Vec2> taken) {
    std::vector<Vec2>& path = route.points;
    if (target.kind == ObjectKind::player && target.uid == who_.uid) return route;
    if (path.size() > 2 && who_.home && in_city_edge(path.front(), *who_.home, INSIDE)) {
        const CityPicture city = city_spr_at(*who_.home);
        const Vec2 wall = path.front();
        if (city_wall::at_wall(city, wall)) {
            // The first step out of the wall stays as it is.
            const Vec2 edge = city_wall::edge_of_wall(city, wall);
            // The wall place is taken off, so that the calls below see a way that begins at the
            // border and can't straighten the first step away.
            if (path[1].distance(edge) < 0.05)
                path.erase(path.begin());
            else
                path.front() = edge;
            // `path` refers to the points of `route` itself, so it stays valid when the result is
            // moved back in.
            route = edge_path_to(std::move(route), target, taken);
            // If the border point is still first, it may merge with the wall place on a straight
            // way. Otherwise the wall place goes in front of whatever came out.
            if (path.front().distance(edge) < 0.05)
                begin_at(path, wall);
            else
                path.insert(path.begin(), wall);
            // The target may stand right at the city.
            if (path.size() == 3 && path[1].distance(path[2]) <= 0.3) path.erase(path.begin() + 1);
            return route;
        }
    }
    if (path.size() < 2) return route;
    // Has to be read before edge_path() changes the end of the way, since turn_aside() measures
    // from the object's own place.
    const Vec2 object = path.back();
    path = fight_spot::edge_path(path, target.kind, taken);
    if (!who_.flies) grid_.pull(path);
    // With other squads there, the side chosen with regard to them stands.
    if (!taken.empty() || !traits_of(target.kind).fights_aside) return route;
    return turn_aside(std::move(route), object, target);
}

// Compares sides of the target by how much a fight there would cover, and swaps only the last part
// of the route. Without a city within 16 cells the route stays as it is. It needs at least one
// point.
Route Router::turn_aside(Route route, Vec2 object, const MapObject& target) {
    constexpr double FAR = 16, AWAY = 4, STEP = 5;
    const std::vector<Vec2> cities = cities_near(object, FAR);
    if (cities.empty()) return route;
    const bool compact = fight_spot::fight_compact(object, target.kind, cities);
    const std::vector<Rect> pictures = fight_spot::pictures_near(kingdom().objects, object, target.id);
    // Infinity marks a side where the fight has no free place. It is never less than the best so
    // far, so such a side is never chosen.
    const auto cover = [&](Vec2 way) {
        return fight_spot::fight_spot_free(object, way, target.kind, cities)
                   ? fight_spot::fight_obj_cover(object, way, target.kind, compact, pictures)
                   : std::numeric_limits<double>::infinity();
    };
    const Vec2 straight = direction(object, route.points.back());
    double least = cover(straight);
    // A side that covers at most 1 is worth a search of 60 degrees each way, 12 steps of 5; a
    // worse one is worth 180, all the way round.
    const int most = least <= 1 ? 12 : 36;

    // From here on the army turns to the other side.
    const std::vector<Vec2> plain = route.points;
    // Walks back to the last point well outside the fight, or to the start. With a ring of 3, that
    // is the last point at least 7 from the object; the points before it stay.
    std::size_t turn = plain.size() - 1;
    while (turn > 0 && plain[turn].distance(object) < fight_spot::fight_ring(target.kind) + AWAY) --turn;
    for (int i = 1; i <= most && least > fight_spot::FIGHT_OBJ_MAX; ++i)
        for (const int side : {1, -1}) {
            const Vec2 way = straight.rotated(math::to_radians(side * STEP * i));
            const double covered = cover(way);
            // Comparing cover first saves a search for sides that wouldn't win, and on a tie the
            // smaller turn stays.
            if (covered >= least) continue;
            const Vec2 spot = fight_spot::on_ring(object, target.kind, way);
            const std::vector<Vec2> last = way_aside(plain[turn], object, spot, target);
            if (last.empty()) continue;
            std::vector<Vec2> path(plain.begin(), plain.begin() + static_cast<std::ptrdiff_t>(turn));
            path.insert(path.end(), last.begin(), last.end());
            // Measured against the plain way, not the best so far, so that detours don't add up
            // from one try to the next.
            if (leads_around(path, plain)) continue;
            if (!who_.flies) grid_.pull(path);
            route.points = std::move(path), least = covered;
            if (least <= fight_spot::FIGHT_OBJ_MAX) break;
        }
    return route;
}

std::vector<Vec2> Router::way_aside(Vec2 from, Vec2 object, Vec2 spot, const MapObject& target) {
    const Ground& ground = grid_.ground();
    const std::vector<Id> there = ground.ids_at(spot);
    const auto is_other = [&](Id id) { return id != target.id; };
    // The target's own id may lie at the spot, but no other. Water between object and spot would
    // separate the army from its target.
    if (std::ranges::any_of(there, is_other) || ground.terrain().has(Cell::at(spot)) ||
        water().crosses(object, spot))
        return {};
    // The target itself is in the way, too: the army stops beside it.
    return clean_way(from, spot, std::array{"beside"_id});
}
