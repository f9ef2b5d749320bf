/*
 * Treats the city and a squad as rectangles and widens the one by the other, so that a single
 * point can be tested against the border or a way cut short there.
 */
#include "nav/city_edge.h"

#include <algorithm>

#include "content/data.h"
#include "content/game.h"
#include "nav/cut.h"

namespace city_edge {

Rect city_keep_out() {
    const CityEdge& edge = data().game.kingdom.city_edge;
    const Rect &city = edge.city, &squad = edge.squad;
    // With a city from -3 to 3 and a squad from -1 to 2, this gives -5 to 4 before the gap is
    // added.
    return Rect{city.left - squad.right, city.top - squad.bottom, city.right - squad.left,
                city.bottom - squad.top}
        .grown(edge.gap);
}

double city_edge_r(Vec2 way) {
    constexpr double FLAT = 1e-6;
    const Rect border = city_keep_out();
    const Vec2 d = direction({}, way);
    double distance = std::numeric_limits<double>::infinity();
    if (std::abs(d.x) > FLAT) distance = (d.x > 0 ? border.right : border.left) / d.x;
    // The ray leaves the rectangle at whichever side it meets first.
    if (std::abs(d.y) > FLAT) distance = std::min(distance, (d.y > 0 ? border.bottom : border.top) / d.y);
    return distance;
}

bool in_city_edge(Vec2 p, Vec2 city, double grow) {
    const Rect border = city_keep_out().moved(city).grown(grow);
    return p.x > border.left && p.x < border.right && p.y > border.top && p.y < border.bottom;
}

std::vector<Vec2> city_edge_path(std::vector<Vec2> path) {
    if (path.size() < 2) return path;
    const Vec2 city = path.back();
    const auto [outside, entry] = cut(path, [=](Vec2 p) { return !in_city_edge(p, city); });
    const Vec2 d = direction(city, entry);
    const Vec2 spot = city + d * city_edge_r(d);
    path.resize(std::max<std::size_t>(outside, 1));
    // Drops a last point that nearly coincides with the border spot, but never the way's first
    // one.
    if (path.size() > 1 && path.back().distance(spot) <= 0.3) path.pop_back();
    path.push_back(spot);
    return path;
}

}  // namespace city_edge
