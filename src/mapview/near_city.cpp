#include "mapview/near_city.h"

#include "content/game.h"
#include "mapview/home.h"
#include "mapview/object_size.h"
#include "nav/city_edge.h"
#include "nav/city_wall.h"

namespace {

constexpr double FADES_FOR = 0.4;     // seconds
constexpr double FADES_WITHIN = 0.6;  // cells
constexpr double NEAR = 12, AT_EDGE = 0.3;

struct City {
    Vec2 at;
    Rect picture;  ///< in cells
};

/// Where its leg begins or ends, when that is at a city.
struct Ends {
    std::optional<Vec2> start, end;

    Ends(const Walk& walk, Vec2 city) {
        const auto is_there = [city](Vec2 p) { return city_edge::in_city_edge(p, city, AT_EDGE); };
        if (walk.way.size() > 1 && is_there(walk.way.front())) start = walk.way.front();
        if (walk.phase == MarchPhase::back && !walk.way.empty() && is_there(walk.way.back()))
            end = walk.way.back();
    }
    bool any() const { return start || end; }
};

/// It comes into sight in a moment, and vanishes as fast.
double share_of_time(const Walk& walk, const Ends& ends) {
    double share = 1;
    if (ends.start) share = std::min(share, (walk.now - walk.start) / FADES_FOR);
    if (ends.end) share = std::min(share, (walk.end - walk.now) / FADES_FOR);
    return math::clamp(share, 0, 1);
}

double share_of_way(const Walk& walk, const Ends& ends) {
    double share = 1;
    for (const auto& end : {ends.start, ends.end})
        if (end) share = std::min(share, walk.at.distance(*end) / FADES_WITHIN);
    return share;
}

double gap_between(const Rect& a, const Rect& b) {
    return Vec2{std::max({0.0, a.left - b.right, b.left - a.right}),
                std::max({0.0, a.top - b.bottom, b.top - a.bottom})}
        .length();
}

double alpha_at_home(const Walk& walk, const Ends& ends, const CityPicture& home) {
    const auto is_at_wall = [&](const std::optional<Vec2>& end) {
        return end && city_wall::at_wall(home, *end);
    };
    return is_at_wall(ends.start) || is_at_wall(ends.end) ? share_of_time(walk, ends)
                                                          : share_of_way(walk, ends);
}

/// A city that the army neither leaves nor enters through the wall.
double alpha_at(const City& city, const Walk& walk, const Rect& squad) {
    if (squad.overlaps(city.picture)) return 0;
    return Ends(walk, city.at).any() ? math::clamp(gap_between(squad, city.picture) / FADES_WITHIN, 0, 1) : 1;
}

/// In the gate it is small, since the city is drawn smaller than its people.
double scale_before(const Walk& walk, Vec2 gate) {
    constexpr double GROWS_WITHIN = 1.5;
    return math::lerp(walk.least, 1, math::clamp(walk.at.distance(gate) / GROWS_WITHIN, 0, 1));
}

}  // namespace

NearCity near_city(const MapLand& land, const Walk& walk, double zoom) {
    constexpr double FRONT = 6;
    const GameState& game = land.game;
    const Rect squad = data().game.kingdom.city_edge.squad.moved(walk.at);
    const auto is_friend = [&](Id uid, Id alliance) {
        return uid == walk.uid || (!walk.alliance.empty() && alliance == walk.alliance);
    };
    NearCity seen;
    const Vec2 at = game.home_pos();
    if (is_friend(game.uid, game.alliance) && at.distance(walk.at) <= NEAR) {
        const double size = MapHome::size(zoom) / land.tile;
        const City city{at, Rect::sized(at.x - 0.5 * size, at.y - 0.54 * size, size, size)};
        const CityPicture home = city_wall::city_spr_at(land.kingdom, at, at, game.race);
        const Ends ends(walk, at);
        seen.is_on_city = squad.overlaps(city.picture);
        const bool is_in_front = city_wall::wall_front(home, walk.at);
        if (ends.any()) {
            seen.alpha = alpha_at_home(walk, ends, home);
            seen.is_behind = seen.is_on_city && !is_in_front;
            const auto gate = walk.phase == MarchPhase::back ? ends.end : ends.start;
            if (gate && is_in_front && at.distance(walk.at) <= FRONT) seen.scale = scale_before(walk, *gate);
        } else {
            seen.alpha = alpha_at(city, walk, squad);
        }
    }
    const double half = object_size(ObjectKind::player) / land.tile / 2;
    land.kingdom.objects.visit(Rect::around(walk.at, walk.at).grown(NEAR), [&](const MapObject& city) {
        if (city.kind == ObjectKind::player && city.uid != game.uid && is_friend(city.uid, city.alliance) &&
            city.at().distance(walk.at) <= NEAR)
            seen.alpha =
                std::min(seen.alpha,
                         alpha_at({city.at(), Rect::around(city.at(), city.at()).grown(half)}, walk, squad));
        return false;
    });
    return seen;
}
