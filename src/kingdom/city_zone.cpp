#include "kingdom/city_zone.h"

#include <algorithm>

#include "content/data.h"
#include "content/game.h"
#include "content/object_traits.h"

namespace city_zone {

namespace {

const CityEdge& edge() { return data().game.kingdom.city_edge; }

Rect picture_of(ObjectKind kind, Vec2 p) {
    if (kind == ObjectKind::player) return city_rect(p);
    const double side = edge().obj[kind].value_or(kind == ObjectKind::roam ? 2.3 : 2.5);
    return Rect::around(p, p).grown(side / 2);
}

}  // namespace

Rect city_rect(Vec2 city) { return edge().city.moved(city); }

bool is_kept_out(ObjectKind kind) { return traits_of(kind).keeps_off_cities; }

double zone_free() { return edge().free; }

std::vector<Vec2> city_base(Race race, const Rect& picture) {
    const std::vector<Vec2>& own = edge().base[race];
    std::vector<Vec2> outline = own.empty() ? edge().base[Race::humans] : own;
    for (Vec2& point : outline)
        point = {picture.left + point.x * picture.width(), picture.top + point.y * picture.height()};
    return outline;
}

Vec2 city_base_mid(Race race, const Rect& picture) {
    const std::vector<Vec2> base = city_base(race, picture);
    if (base.empty()) return {};
    const auto by_x = [](Vec2 a, Vec2 b) { return a.x < b.x; };
    const Vec2 left = *std::min_element(base.begin(), base.end(), by_x);
    const Vec2 right = *std::max_element(base.begin(), base.end(), by_x);
    return left.lerp(right, 0.5);
}

std::optional<double> ray_touch(std::span<const Vec2> polygon, Vec2 from, Vec2 way, double w, double most) {
    const double step = way.length();
    if (step * step < 1e-12) return {};
    std::optional<double> last;
    const auto touch = [&](double t) {
        if (t > 0 && t <= most && t > last.value_or(0)) last = t;
    };
    for (std::size_t i = 0; i < polygon.size(); ++i) {
        const Vec2 a = polygon[i], b = polygon[(i + 1) % polygon.size()];
        // Around the corner: the way enters and leaves a circle of radius w.
        const double along = (a - from).dot(way) / (step * step);
        const double aside = way.cross(a - from) / step;
        if (std::abs(aside) <= w) {
            const double half = std::sqrt(w * w - aside * aside) / step;
            touch(along - half), touch(along + half);
        }
        // Beside the edge: it crosses the two lines that run parallel to it at distance w.
        const Vec2 shift = (b - a).normalised().normal() * w;
        for (const Vec2 line : {a + shift, a - shift})
            if (const double turn = way.cross(b - a); turn != 0) {
                const double t = (line - from).cross(b - a) / turn;
                const double share = (from + way * t - line).dot(b - a) / (b - a).length_squared();
                if (share >= 0 && share <= 1) touch(t);
            }
    }
    return last;
}

double poly_gap(std::span<const Vec2> polygon, Vec2 p) {
    double gap = std::numeric_limits<double>::infinity();
    if (polygon.size() < 3) return gap;
    if (geometry::inside(polygon, p)) return 0;
    for (std::size_t i = 0; i < polygon.size(); ++i)
        gap = std::min(gap, geometry::segment_distance(p, polygon[i], polygon[(i + 1) % polygon.size()]));
    return gap;
}

double rect_gap(const Rect& a, const Rect& b) {
    const double across = std::max({0.0, a.left - b.right, b.left - a.right});
    const double down = std::max({0.0, a.top - b.bottom, b.top - a.bottom});
    return Vec2{across, down}.length();
}

double zone_gap(ObjectKind kind, Vec2 p, std::span<const Vec2> cities, double radius) {
    const bool walks = kind == ObjectKind::roam && radius > 0;
    const auto way = roam_ring(p, walks ? radius : 0);
    double gap = std::numeric_limits<double>::infinity();
    for (const Vec2 city : cities) {
        if (std::abs(city.x - p.x) > 30 || std::abs(city.y - p.y) > 30) continue;
        if (kind == ObjectKind::player && city.distance(p) < 0.01) continue;
        const Rect picture = city_rect(city);
        gap = std::min(gap, rect_gap(picture_of(kind, p), picture));
        if (!walks) continue;
        for (const Vec2 place : way) gap = std::min(gap, rect_gap(picture_of(kind, place), picture));
    }
    return gap;
}

bool zone_ok(ObjectKind kind, Vec2 p, std::span<const Vec2> cities, double radius) {
    return zone_gap(kind, p, cities, radius) >= zone_free() - 0.001;
}

std::vector<Vec2> cities(const MapObjects& objects) {
    std::vector<Vec2> found;
    for (const MapObject& object : objects)
        if (traits_of(object.kind).is_city) found.push_back(object.at());
    return found;
}

std::array<Vec2, 16> roam_ring(Vec2 cell, double radius) {
    std::array<Vec2, 16> ring;
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const Vec2 way = Vec2::at_angle(math::TAU * static_cast<double>(i) / ring.size()) * radius;
        ring[i] = cell + Vec2{way.x, 0.8 * way.y};
    }
    return ring;
}

bool roam_ok(Vec2 cell, double radius, const Water& water, std::span<const Vec2> cities, double distance) {
    const auto ring = roam_ring(cell, radius);
    for (std::size_t i = 0; i < ring.size(); ++i) {
        const Vec2 from = ring[i], to = ring[(i + 1) % ring.size()];
        if (water.crosses(from, to)) return false;
        for (const Vec2 city : cities)
            if (geometry::segment_distance(city, from, to) < distance) return false;
    }
    return true;
}

double roam_radius(Vec2 cell, double wished, const Water& water, std::span<const Vec2> cities) {
    for (const double share : {1.0, 0.7, 0.49, 0.343})
        if (roam_ok(cell, wished * share, water, cities, data().game.kingdom.city_avoid_r))
            return wished * share;
    return 0;
}

}  // namespace city_zone
