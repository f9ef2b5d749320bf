#pragma once

#include <algorithm>
#include <type_traits>
#include <vector>

#include "base/geometry.h"

/// Things found by where they stand on a map. Their places may be anywhere, but the search is fast on maps of
/// up to 1280 cells a side.
template <class T>
class PointGrid {
  public:
    void add(Vec2 at, T what) { bucket_of(at).push_back({at, what}); }

    /// `at` is where it was added.
    void remove(Vec2 at, const T& what) {
        std::erase_if(bucket_of(at), [&](const Spot& spot) { return spot.what == what; });
    }

    void clear() {
        for (auto& bucket : buckets_) bucket.clear();
    }

    /// Calls `look(what)` for all in the area, its edges included, in no fixed order. A `look` that answers
    /// true ends the visit, which then answers true as well.
    template <class Look>
    bool visit(const Rect& area, Look look) const {
        const Range rows = lines_of(area.top, area.bottom), columns = lines_of(area.left, area.right);
        const auto holds = [&area](Vec2 p) {
            return p.x >= area.left && p.x <= area.right && p.y >= area.top && p.y <= area.bottom;
        };
        for (std::int64_t row = rows.from; row <= rows.to; ++row)
            if (visit_row(row, columns, holds, look)) return true;
        return false;
    }

    /// The same for all at most `reach` away from the line a-b.
    template <class Look>
    bool visit(Vec2 a, Vec2 b, double reach, Look look) const {
        const Rect area = Rect::around(a, b).grown(reach);
        const Range rows = lines_of(area.top, area.bottom), all = lines_of(area.left, area.right);
        const auto is_near = [=](Vec2 p) { return geometry::segment_distance(p, a, b) <= reach; };
        for (std::int64_t row = rows.from; row <= rows.to; ++row) {
            Range columns = all;
            if (rows.to - rows.from < COUNT - 1 && a.y != b.y) {
                // Where the line is while it passes this row; a little more hides no rounding.
                const auto x_at = [=](double y) {
                    return math::lerp(a.x, b.x, math::clamp((y - a.y) / (b.y - a.y), 0, 1));
                };
                const double top = static_cast<double>(row) * SIDE, more = reach + 1e-6;
                const double one = x_at(top - more), other = x_at(top + SIDE + more);
                columns = lines_of(std::min(one, other) - more, std::max(one, other) + more);
            }
            if (visit_row(row, columns, is_near, look)) return true;
        }
        return false;
    }

  private:
    static constexpr double SIDE = 20;         ///< of a bucket, in cells
    static constexpr std::int64_t COUNT = 64;  ///< buckets a side; beyond them the grid repeats

    struct Spot {
        Vec2 at;
        T what;
    };
    struct Range {
        std::int64_t from, to;
    };

    static std::int64_t line_of(double coordinate) {
        return math::to_int<std::int64_t>(std::floor(math::clamp(coordinate / SIDE, -1e9, 1e9)));
    }
    static Range lines_of(double from, double to) {
        const std::int64_t first = line_of(from);
        return {first, std::min(line_of(to), first + COUNT - 1)};
    }
    static std::size_t place_of(std::int64_t column, std::int64_t row) {
        return static_cast<std::size_t>((row & (COUNT - 1)) * COUNT + (column & (COUNT - 1)));
    }
    std::vector<Spot>& bucket_of(Vec2 at) { return buckets_[place_of(line_of(at.x), line_of(at.y))]; }

    template <class Holds, class Look>
    bool visit_row(std::int64_t row, Range columns, Holds holds, Look look) const {
        for (std::int64_t column = columns.from; column <= columns.to; ++column)
            for (const Spot& spot : buckets_[place_of(column, row)]) {
                if (!holds(spot.at)) continue;
                if constexpr (std::is_void_v<decltype(look(spot.what))>)
                    look(spot.what);
                else if (look(spot.what))
                    return true;
            }
        return false;
    }

    std::vector<std::vector<Spot>> buckets_{COUNT * COUNT};
};
