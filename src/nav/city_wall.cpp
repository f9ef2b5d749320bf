/*
 * Places squads at the foot of a city's wall. The city's picture gives the outline of that foot,
 * and a ray from its middle through the squad's feet gives the spot. Squad places and feet differ
 * by a fixed offset, which is added before measuring and taken off again afterwards.
 */
#include "nav/city_wall.h"

#include "content/data.h"
#include "content/game.h"
#include "kingdom/city_zone.h"
#include "nav/city_edge.h"
#include "nav/cut.h"

namespace city_wall {

namespace {

const CityEdge& edge() { return data().game.kingdom.city_edge; }

/// The middle of the wall's foot. Places at the wall are seen from there.
Vec2 centre_of(const CityPicture& city) { return city.at + city_zone::city_base_mid(city.race, city.rect); }

/// How far the wall is from its middle.
double wall_distance(const CityPicture& city, Vec2 way) {
    constexpr double FARTHEST = 12;
    const std::vector<Vec2> base = city_zone::city_base(city.race, city.rect);
    if (base.size() < 3) return 0;
    const Vec2 middle = city_zone::city_base_mid(city.race, city.rect);
    // Without a hit within 12 the distance is 0, which puts the feet at the middle itself.
    return city_zone::ray_touch(base, middle, way, edge().wall, FARTHEST).value_or(0);
}

}  // namespace

CityPicture city_spr_at(const Kingdom& kingdom, Vec2 city, std::optional<Vec2> home, Race race) {
    constexpr double SAME = 0.3;
    const CityPicture own{city, race, edge().city};
    // The player's own city needs no search on the map; otherwise the first player object within
    // 0.3 decides.
    if (home && home->distance(city) <= SAME) return own;
    const MapObject* found = nullptr;
    kingdom.objects.visit(Rect::around(city, city).grown(SAME), [&](const MapObject& object) {
        if (object.kind == ObjectKind::player) found = &object;
        return found != nullptr;
    });
    if (!found) return own;
    // Other cities get a square around their place, with 4.375 as its side if none is set.
    const double half = edge().obj[ObjectKind::player].value_or(4.375) / 2;
    return {city, found->race == Race::none ? Race::humans : found->race, Rect{}.grown(half)};
}

Vec2 feet_of(Vec2 squad) { return squad + Vec2{0, edge().feet}; }

Vec2 wall_spot(const CityPicture& city, Vec2 p) {
    const Vec2 centre = centre_of(city), way = direction(centre, feet_of(p));
    return centre + way * wall_distance(city, way) - Vec2{0, edge().feet};
}

bool at_wall(const CityPicture& city, Vec2 p) {
    return p.distance(city.at) > 0.05 && p.distance(wall_spot(city, p)) <= 0.35;
}

Vec2 edge_of_wall(const CityPicture& city, Vec2 wall) {
    const Vec2 way = direction(centre_of(city), feet_of(wall));
    // Halves the span 30 times, taking the wall to be inside the border and a point 12 further out
    // to be outside.
    double in = 0, out = 12;
    for (int i = 0; i < 30; ++i) {
        const double middle = (in + out) / 2;
        (city_edge::in_city_edge(wall + way * middle, city.at) ? in : out) = middle;
    }
    return wall + way * out;
}

double front_line(const CityPicture& city) { return centre_of(city).y + 0.3; }
bool wall_front(const CityPicture& city, Vec2 p) { return feet_of(p).y > front_line(city); }

double wall_feet_gap(const CityPicture& city, Vec2 p) {
    return city_zone::poly_gap(city_zone::city_base(city.race, city.rect), feet_of(p) - city.at);
}

bool on_gate(const CityPicture& city, Vec2 wall) {
    const auto& gate = edge().gate[city.race];
    if (!gate || !wall_front(city, wall)) return false;
    const double x = wall.x - city.at.x - city.rect.left, width = city.rect.width();
    // The gate is given in parts of the picture's width: 0.25 of a width of 8 starts at 2, less
    // the pad.
    return x > gate->from * width - edge().gate_pad && x < gate->to * width + edge().gate_pad;
}

}  // namespace city_wall
