#include "mapview/lines.h"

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
