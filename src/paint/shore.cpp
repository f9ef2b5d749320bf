#include "paint/shore.h"

#include "paint/surface.h"

namespace paint {

namespace {

/// 0 at the map's edge, 1 inland: the sea expects rivers where their lines are, and as broad.
float freedom(const World& world, float x, float y) { return smooth(1, 9, world.edge(x, y)); }

/// How far the middle of the nearest river is, as it is painted: it winds around its line.
float stream(const World& world, float x, float y) {
    const float winds = 0.85f * freedom(world, x, y);
    const float dx = noise(x / 6.5f, y / 6.5f, 88, 2), dy = noise(x / 6.5f, y / 6.5f, 89, 2);
    return static_cast<float>(world.rivers.river_dist({x + winds * dx, y + winds * dy}, 12));
}

/// How far the edge of water would be without its rounding. Rivers stay within the band that armies keep
/// clear of. Where nobody can walk at all they widen into bays, with islets.
float raw_edge(float x, float y, float d, float river, float shut) {
    const float bay = 3.4f * smooth(0.66f, 0.97f, shut) * smooth(0.12f, 0.70f, noise(x / 9, y / 9, 90, 2));
    const float e = d - 1.05f - 0.20f * noise(x / 3.4f, y / 3.4f, 91, 2) - bay;
    // Bars and islets lie where the water is wide, and here and there in its middle.
    const float calm = std::min(1.f, smooth(0.05f, 0.40f, noise(x / 17, y / 17, 92)) + bay);
    const float islet = 2.4f * (noise(x / 3.3f, y / 2.3f, 93, 2) - 0.52f) - 3 * (1 - calm);
    const float open = river - static_cast<float>(Water::BANK) -
                       5 * smooth(0.74f, 0.95f, shut);  // never where somebody may walk
    return std::max(std::max(e, open), std::min(islet, -e - 0.70f));
}

/// For each cell from `left` and `top` on, whether nobody can walk there.
Grid<float> shut_cells(const World& world, int left, int top, int count) {
    const FieldMask* const forest = world.kingdom.forest();
    Grid<float> shut(count, count);
    for (int j = 0; j < count; ++j)
        for (int i = 0; i < count; ++i) {
            const Vec2 cell{1.0 * (left + i), 1.0 * (top + j)};
            shut.at(i, j) = (forest && !forest->is_field(cell)) ||
                            world.rivers.river_dist(cell, Water::BANK) < Water::BANK;
        }
    return shut;
}

/// Water has no corners, and is as deep as before.
void round_off(Grid<float>& edges) {
    const Grid<float> round = blurred(edges, 3, 2);
    for (std::size_t n = 0; n < edges.cells.size(); ++n)
        edges.cells[n] = mix(round.cells[n], std::min(round.cells[n], edges.cells[n]),
                             smooth(-0.1f, -0.6f, round.cells[n]));
}

/// A distance grows by 1 a cell. Where bays open suddenly, their edge would be a thread; where a hollow has
/// no water, it would be sand.
Grid<float> evened(const Grid<float>& edges) {
    Grid<float> even = edges;
    for (int j = 0; j < edges.height; ++j)
        for (int i = 0; i < edges.width; ++i) {
            const float steep = quick::length(edges.near(i + 1, j) - edges.near(i - 1, j),
                                              edges.near(i, j + 1) - edges.near(i, j - 1)) *
                                Land::FINE / 2;
            float& e = even.at(i, j);
            e /= e >= 3 ? 1 : std::max(e > 0 ? 0.3f : 1.f, steep);
        }
    return even;
}

}  // namespace

Shores::Shores(const World& world, int left, int top, int side)
    : lines(side * Land::FINE + 1, side * Land::FINE + 1) {
    constexpr int FINE = Land::FINE, AROUND = 2;  // cells more, which a smooth surface looks at
    const Grid<float> shut = shut_cells(world, left - AROUND, top - AROUND, side + 1 + 2 * AROUND);
    constexpr float NARROWEST = 0.6f;  // half of it
    edges = lines;
    Grid<float> streams = lines;
    for (int j = 0; j < lines.height; ++j)
        for (int i = 0; i < lines.width; ++i) {
            const float u = static_cast<float>(i) / FINE, v = static_cast<float>(j) / FINE;
            const float x = static_cast<float>(left) + u, y = static_cast<float>(top) + v;
            const float line = static_cast<float>(world.rivers.river_dist({x, y}, 14));
            lines.at(i, j) = line;
            const float middle = line < 9 ? stream(world, x, y) : line;
            streams.at(i, j) = middle - NARROWEST;
            edges.at(i, j) = line < 9 ? raw_edge(x, y, middle, line,
                                                 freedom(world, x, y) * spline(shut, u + AROUND, v + AROUND))
                                      : line;
        }
    round_off(edges);
    // Islets and narrows never cut a river through.
    for (std::size_t n = 0; n < edges.cells.size(); ++n)
        edges.cells[n] = std::min(edges.cells[n], streams.cells[n]);
    edges = evened(edges);
}

}  // namespace paint
