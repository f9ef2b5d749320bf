#include "mapview/lines.h"

#include <cmath>

std::vector<Vec2> lines::thin(std::span<const Vec2> points, double step) {
    if (points.size() < 3) return {points.begin(), points.end()};
    std::vector<Vec2> kept{points.front()};
    for (const Vec2 p : points.subspan(1, points.size() - 2))
        if (p.distance(kept.back()) >= step) kept.push_back(p);
    kept.push_back(points.back());
    return kept;
}

std::vector<Vec2> lines::band(const WaterLine& line, double step, double scale) {
    std::vector<Vec2> points = thin(line.points, step);
    if (line.closed && points.size() > 3) points.push_back(points[1]);
    for (Vec2& p : points) p = p * scale;
    return points;
}

void lines::draw_way(Item& item, std::span<const Vec2> way, const Dashes& dashes, const Rect& view) {
    const auto is_seen = [&](Vec2 a, Vec2 b) { return Rect::around(a, b).grown(dashes.width).touches(view); };
    const Colour ground = BLACK.with_alpha(0.35F * dashes.colour.a);
    for (std::size_t i = 1; i < way.size(); ++i)
        if (is_seen(way[i - 1], way[i])) item.draw_line(way[i - 1], way[i], ground, 1.6 * dashes.width);
    const double period = 2 * dashes.length;
    double passed = 0;  // from the end of the way
    for (std::size_t i = way.size(); i-- > 1;) {
        const Vec2 from = way[i], to = way[i - 1];
        const double length = from.distance(to);
        if (length > 0 && is_seen(from, to)) {
            const auto at = [&](double along) {
                return from.lerp(to, math::clamp((along - passed) / length, 0, 1));
            };
            for (double dash = std::floor(passed / period) * period; dash < passed + length; dash += period) {
                const Vec2 a = at(dash), b = at(dash + dashes.length);
                if (a != b && is_seen(a, b)) item.draw_line(a, b, dashes.colour, dashes.width);
            }
        }
        passed += length;
    }
}
