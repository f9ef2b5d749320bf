#include "kingdom/old_map.h"

#include <algorithm>

#include "base/random.h"

namespace {

constexpr int TILE = 120;

struct River {
    double x;
    std::vector<double> bridges_y;
};
const River RIVERS[] = {{44, {18, 62, 104}}, {84, {30, 78}}};

struct Ridge {
    Vec2 from, to;
    std::vector<double> passes;  ///< as shares of the way
};
const Ridge RIDGES[] = {{{52, 37}, {77, 30}, {0.3, 0.75}},
                        {{88, 93}, {119, 86}, {0.5}},
                        {{0, 27}, {39, 34}, {0.62}},
                        {{50, 101}, {80, 109}, {0.42}}};

Bridge across(Vec2 p, Vec2 normal, double half_width) {
    return {.p = p, .a = p + normal * half_width, .b = p - normal * half_width};
}

std::vector<WaterLine> rivers(std::int64_t seed) {
    constexpr double STEP = 3;
    Random random(seed + 13);
    std::vector<WaterLine> lines;
    for (const River& river : RIVERS) {
        const double phase = random.real() * math::TAU;
        const double amplitude = random.real(3, 5);
        WaterLine& line = lines.emplace_back();
        for (double y = -STEP; y <= TILE + STEP; y += STEP) {
            const double bend =
                amplitude * math::sin(0.06 * y + phase) + 1.5 * math::sin(0.17 * y + 2 * phase);
            line.points.push_back({river.x + bend, y});
        }
        for (const double nominal : river.bridges_y) {
            const double y = nominal + random.real(-4, 4);
            const auto place = math::to_int<std::size_t>((y + STEP) / STEP);
            const Vec2 from = line.points[place], to = line.points[place + 1];
            const Vec2 p = from.lerp(to, (y - from.y) / (to.y - from.y));
            const Vec2 west = -(to - from).normalised().normal();
            line.bridges.push_back(across(p, west, Water::BANK));
        }
    }
    return lines;
}

std::vector<WaterLine> ridges(std::int64_t seed) {
    Random random(seed + 29);
    std::vector<WaterLine> lines;
    for (const Ridge& ridge : RIDGES) {
        const Vec2 normal = (ridge.to - ridge.from).normalised().normal();
        const double phase = random.real() * math::TAU;
        const int steps = math::to_int(ridge.from.distance(ridge.to) / 2);
        WaterLine& line = lines.emplace_back();
        line.ridge = true;
        for (int i = 0; i <= steps; ++i) {
            const double share = 1.0 * i / steps;
            line.points.push_back(ridge.from.lerp(ridge.to, share) +
                                  normal * (1.8 * math::sin(9 * share + phase)));
        }
        for (const double share : ridge.passes) {
            const auto place = math::to_int<std::size_t>(share * steps);
            const Vec2 from = line.points[place], to = line.points[place + 1];
            line.bridges.push_back(across(from.lerp(to, 0.5), -(to - from).normalised().normal(), 2.2));
        }
    }
    return lines;
}

void add_shifted(std::vector<WaterLine>& to, std::vector<WaterLine> lines, Vec2 offset) {
    for (WaterLine& line : lines) {
        for (Vec2& point : line.points) point += offset;
        for (Bridge& bridge : line.bridges) bridge.p += offset, bridge.a += offset, bridge.b += offset;
        to.push_back(std::move(line));
    }
}

}  // namespace

Terrain old_map::terrain(std::int64_t seed, int size, bool has_ridges) {
    std::vector<WaterLine> all_rivers, all_ridges;
    for (std::int64_t row = 0; row < size / TILE; ++row)
        for (std::int64_t column = 0; column < size / TILE; ++column) {
            const Vec2 offset = Vec2{1.0 * column, 1.0 * row} * TILE;
            add_shifted(all_rivers, rivers(seed + 7 * column + 3 * row), offset);
            if (has_ridges) add_shifted(all_ridges, ridges(seed + 5 * column + 11 * row), offset);
        }
    return Terrain(size, std::move(all_rivers), std::move(all_ridges));
}
