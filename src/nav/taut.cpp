#include "nav/taut.h"

#include <algorithm>
#include <bit>

namespace {

/// So far from a closed cell the way turns around its corner.
constexpr double CLEARANCE = 0.1;
constexpr double TINY = 1e-9;

/// Finds corners of closed cells in a triangle, and with each the place a little beside it where a way turns.
class Turns {
  public:
    Turns(const Cells& closed, Vec2 a, Vec2 b, Vec2 c) : closed_(closed), triangle_{a, b, c} {
        std::ranges::sort(triangle_, {}, &Vec2::y);
        const int last = math::to_int(std::floor(triangle_[2].y + 0.5));
        for (int row = math::to_int(std::ceil(triangle_[0].y + 0.5)); row <= last; ++row) look_above(row);
    }

    std::vector<Vec2> found;

  private:
    /// Along the line between a row and the one above it.
    void look_above(int row) {
        const auto [top, middle, bottom] = triangle_;
        const double y = row - 0.5;
        const auto x_on = [y](Vec2 p, Vec2 q) {
            return q.y > p.y ? math::lerp(p.x, q.x, math::clamp((y - p.y) / (q.y - p.y), 0, 1)) : q.x;
        };
        const double one = x_on(top, bottom), other = y < middle.y ? x_on(top, middle) : x_on(middle, bottom);
        const double left = std::min(one, other) - TINY, right = std::max(one, other) + TINY;
        // The corner that cells x - 1 and x share. One turns there where a single one of the four cells is
        // closed.
        const int last = math::to_int(std::floor(right + 0.5));
        constexpr int STEP = 63;
        for (int x = math::to_int(std::ceil(left + 0.5)); x <= last; x += STEP) {
            const std::uint64_t above = closed_.row({x - 1, row - 1}), below = closed_.row({x - 1, row});
            const std::uint64_t in_reach = (std::uint64_t{1} << std::min(STEP, last - x + 1)) - 1;
            const auto add = [&](std::uint64_t one, std::uint64_t others, Vec2 away) {
                for (std::uint64_t corners = one & ~others & in_reach; corners != 0; corners &= corners - 1)
                    found.push_back(Vec2{x - 0.5 + std::countr_zero(corners), y} + away * CLEARANCE);
            };
            add(above, above >> 1 | below | below >> 1, {1, 1});
            add(above >> 1, above | below | below >> 1, {-1, 1});
            add(below, above | above >> 1 | below >> 1, {1, -1});
            add(below >> 1, above | above >> 1 | below, {-1, -1});
        }
    }

    const Cells& closed_;
    std::array<Vec2, 3> triangle_;  ///< from top to bottom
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
