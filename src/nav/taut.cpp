#include "nav/taut.h"

#include <algorithm>
#include <bit>

namespace {

/// So far from a closed cell the way turns around its corner.
constexpr double CLEARANCE = 0.1;
constexpr double TINY = 1e-9;

/// Finds the places where a way can turn around the corners of closed cells, as far as they lie in a
/// triangle.
class Turns {
  public:
    Turns(const Cells& closed, Vec2 a, Vec2 b, Vec2 c) : closed_(closed), corners_{a, b, c} {
        std::ranges::sort(corners_, {}, &Vec2::y);
        const int last = math::to_int(std::floor(corners_[2].y + CLEARANCE + 0.5));
        for (int y = math::to_int(std::floor(corners_[0].y - CLEARANCE + 0.5)); y <= last; ++y) {
            // Over the upper edges of cells in this row, and under the lower edges of those above.
            look(y, y - 1, y - 0.5 - CLEARANCE);
            look(y - 1, y, y - 0.5 + CLEARANCE);
        }
    }

    std::vector<Vec2> found;

  private:
    /// Along a horizontal line between a row whose closed cells count and the one that has to be open.
    void look(int row, int open_row, double y) {
        const auto [top, middle, bottom] = corners_;
        if (y < top.y - TINY || y > bottom.y + TINY) return;
        const auto x_on = [y](Vec2 p, Vec2 q) {
            return q.y > p.y ? math::lerp(p.x, q.x, math::clamp((y - p.y) / (q.y - p.y), 0, 1)) : q.x;
        };
        const double one = x_on(top, bottom), other = y < middle.y ? x_on(top, middle) : x_on(middle, bottom);
        const double left = std::min(one, other) - TINY, right = std::max(one, other) + TINY;
        const int end = math::to_int(std::floor(right + 1));
        constexpr int STEP = 62;  // the first and the last of 64 cells only serve as neighbours
        for (int x = math::to_int(std::floor(left)); x <= end; x += STEP) {
            const std::uint64_t closed = closed_.row({x - 1, row}), open = ~closed_.row({x - 1, open_row});
            const std::uint64_t edge = closed & open & ~(std::uint64_t{1} | std::uint64_t{1} << 63);
            add(edge & ~(closed << 1) & open << 1, {x - 1.5 - CLEARANCE, y}, left, right);
            add(edge & ~(closed >> 1) & open >> 1, {x - 0.5 + CLEARANCE, y}, left, right);
        }
    }

    void add(std::uint64_t places, Vec2 first, double left, double right) {
        for (; places != 0; places &= places - 1) {
            const double x = first.x + std::countr_zero(places);
            if (x >= left && x <= right) found.push_back({x, first.y});
        }
    }

    const Cells& closed_;
    std::array<Vec2, 3> corners_;  ///< from top to bottom
};

/// The shortest way from a to c that passes whatever is closed within the triangle on the same side as b
/// does, without a and c themselves.
std::vector<Vec2> around(const Cells& closed, Vec2 a, Vec2 b, Vec2 c) {
    const Vec2 way = c - a;
    const double side = way.cross(b - a) < 0 ? -1 : 1;
    std::vector<Vec2> turns = Turns(closed, a, b, c).found;
    std::ranges::sort(turns, {}, [=](Vec2 p) { return std::pair(way.dot(p), side * way.cross(p)); });
    std::vector<Vec2> hull{a};
    const auto push = [&](Vec2 p) {
        while (hull.size() > 1 &&
               side * (hull.back() - hull[hull.size() - 2]).cross(p - hull.back()) >= -TINY)
            hull.pop_back();
        hull.push_back(p);
    };
    for (const Vec2 turn : turns)
        if (side * way.cross(turn - a) > TINY) push(turn);
    push(c);
    return {hull.begin() + 1, hull.end() - 1};
}

}  // namespace

void pull_taut(const Cells& closed, std::vector<Vec2>& way) {
    std::vector<Vec2> taut;
    const auto tighten = [&](std::size_t i) {
        const auto at = taut.begin() + static_cast<std::ptrdiff_t>(i);
        if (closed.clear(at[-1], at[1])) {
            taut.erase(at);
            return true;
        }
        std::vector<Vec2> chain = around(closed, at[-1], at[0], at[1]);
        if (chain.empty() || (chain.size() == 1 && chain[0] == at[0])) return false;
        double length = -at[-1].distance(at[0]) - at[0].distance(at[1]);
        Vec2 from = at[-1];
        chain.push_back(at[1]);
        for (const Vec2 to : chain) {
            if (!closed.clear(from, to)) return false;
            length += from.distance(to), from = to;
        }
        if (length > -TINY) return false;
        taut.insert(taut.erase(at), chain.begin(), chain.end() - 1);
        return true;
    };
    for (std::size_t next = 0; next < way.size(); ++next) {
        // On to the last point in sight, or nearly so.
        for (std::size_t stride = taut.empty() ? 0 : 1; stride > 0;)
            if (next + stride < way.size() && closed.clear(taut.back(), way[next + stride]))
                next += stride, stride *= 2;
            else
                stride /= 2;
        taut.push_back(way[next]);
        for (std::size_t i = taut.size() - 2; taut.size() > 2 && i + 1 < taut.size();)
            if (!tighten(i))
                ++i;
            else if (i > 1)
                --i;
    }
    way = std::move(taut);
}
