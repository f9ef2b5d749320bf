#include "paint/paths.h"

#include <queue>

#include "paint/brush.h"

namespace paint {

namespace {

constexpr int STEP = 2;           // cells to a piece of land
constexpr float TRODDEN = 0.45f;  // what it costs to cross a piece in which a way lies already
constexpr double ASIDE = 3.6;     // so far from the middle of a bridge its ways begin
constexpr double FAR = 260;       // cells: neighbours farther off have no way of their own

struct End {
    Vec2 at;
    int land = 0;
};

/// Where ways begin: on both sides of all bridges, and in the middle.
std::vector<End> ends_of(const Terrain& terrain) {
    std::vector<End> ends;
    const auto add = [&](Vec2 p) {
        ends.push_back({p, terrain.zones.zone_of(p) * 8 + static_cast<int>(terrain.zones.sector_of(p))});
    };
    for (const WaterLine& line : terrain.lines())
        for (const Bridge& b : line.bridges)
            for (const Vec2 end : {b.a, b.b}) add(b.p + (end - b.p).normalised() * ASIDE);
    add(terrain.zones.center);
    return ends;
}

class Walker {
  public:
    explicit Walker(const Kingdom& kingdom) : n_(kingdom.size() / STEP) {
        const FieldMask* const forest = kingdom.forest();
        const Water lines(kingdom.terrain().lines());
        cost_.resize(static_cast<std::size_t>(n_) * static_cast<std::size_t>(n_));
        trod_.resize(cost_.size());
        for (int y = 0; y < n_; ++y)
            for (int x = 0; x < n_; ++x) {
                const Vec2 p = place(y * n_ + x);
                const bool is_shut = (forest && !forest->is_field(p)) || lines.river_dist(p, 2.6) < 2.6;
                cost_[at(y * n_ + x)] = is_shut ? 0
                                                : 1.6f + 1.3f * noise(static_cast<float>(x) / 5,
                                                                      static_cast<float>(y) / 5, 40, 2);
            }
    }

    void walk(Vec2 from, Vec2 to) {
        const auto cell = [&](Vec2 p) { return math::to_int(p.y / STEP) * n_ + math::to_int(p.x / STEP); };
        const int start = cell(from), goal = cell(to);
        const std::vector<int> back = search(start, goal);
        if (back[at(goal)] < 0) return;
        // Only what is new is trodden; the rest follows older ways.
        std::vector<int> cells;
        std::vector<Vec2> points;
        for (int c = goal; c >= 0; c = back[at(c)]) {
            const bool is_old = !(trod_[at(c)] == Vec2{});
            cells.push_back(c);
            points.push_back(is_old ? trod_[at(c)] : c == goal ? to : c == start ? from : place(c));
            if (!is_old && c != start) continue;
            if (cells.size() > 2 || !is_old) tread(cells, points);
            cells = {c}, points = {points.back()};
        }
    }

    std::vector<WaterLine> paths;

  private:
    static std::size_t at(int cell) { return static_cast<std::size_t>(cell); }
    Vec2 place(int cell) const { return Vec2{1.0 * (cell % n_), 1.0 * (cell / n_)} * STEP; }

    /// For each cell the one before it on the way from the start, or -1.
    std::vector<int> search(int start, int goal) const {
        std::vector<float> best(cost_.size(), 1e9f);
        std::vector<int> back(cost_.size(), -1);
        std::priority_queue<std::pair<float, int>> open;
        const auto length = [](int x, int y) {
            return quick::length(static_cast<float>(x), static_cast<float>(y));
        };
        best[at(start)] = 0;
        open.push({0.f, start});
        while (!open.empty()) {
            const int c = open.top().second;
            open.pop();
            if (c == goal) break;
            for (int dy = -1; dy <= 1; ++dy)
                for (int dx = -1; dx <= 1; ++dx) {
                    const int x = c % n_ + dx, y = c / n_ + dy, next = y * n_ + x;
                    if (x < 0 || y < 0 || x >= n_ || y >= n_ || (cost_[at(next)] == 0 && next != goal))
                        continue;
                    const float sum = best[at(c)] + std::max(TRODDEN, cost_[at(next)]) * length(dx, dy);
                    if (sum >= best[at(next)]) continue;
                    best[at(next)] = sum, back[at(next)] = c;
                    open.push({-sum - TRODDEN * length(next % n_ - goal % n_, next / n_ - goal / n_), next});
                }
        }
        return back;
    }

    void tread(const std::vector<int>& cells, std::vector<Vec2> points) {
        for (int round = 0; round < 14; ++round) {  // feet cut corners
            std::vector<Vec2> soft = points;
            for (std::size_t i = 1; i + 1 < soft.size(); ++i)
                soft[i] = points[i] * 0.4 + (points[i - 1] + points[i + 1]) * 0.3;
            points = std::move(soft);
        }
        for (std::size_t i = 0; i < cells.size(); ++i)
            if (trod_[at(cells[i])] == Vec2{})
                trod_[at(cells[i])] = points[i], cost_[at(cells[i])] = std::min(cost_[at(cells[i])], TRODDEN);
        if (points.size() > 1) paths.push_back({.points = std::move(points)});
    }

    int n_;                    ///< pieces of land in a row
    std::vector<float> cost_;  ///< how hard each is to cross; 0 where nobody can
    std::vector<Vec2> trod_;   ///< where the way lies that leads through it; none at (0, 0)
};

}  // namespace

std::vector<WaterLine> make_paths(const Kingdom& kingdom) {
    const Terrain& terrain = kingdom.terrain();
    const std::vector<End> ends = ends_of(terrain);
    Walker walker(kingdom);
    // Each end leads to the two nearest ones of its land.
    for (std::size_t i = 0; i < ends.size(); ++i) {
        std::vector<std::pair<double, std::size_t>> near;
        for (std::size_t j = 0; j < ends.size(); ++j)
            if (j != i && ends[j].land == ends[i].land) near.push_back({ends[i].at.distance(ends[j].at), j});
        std::sort(near.begin(), near.end());
        for (std::size_t k = 0; k < std::min<std::size_t>(2, near.size()); ++k)
            if (near[k].first < FAR) walker.walk(ends[i].at, ends[near[k].second].at);
    }
    for (const WaterLine& line : terrain.lines())  // and across the bridges
        for (const Bridge& b : line.bridges)
            walker.paths.push_back(
                {.points = {b.p + (b.a - b.p).normalised() * ASIDE, b.p + (b.b - b.p).normalised() * ASIDE}});
    return std::move(walker.paths);
}

}  // namespace paint
