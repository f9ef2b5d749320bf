/*
 * Divides a square into rows and keeps the free gaps of each one. take() cuts a place from the
 * left of a gap, and give_back() joins it with its neighbours again, so a place has to come back
 * exactly as it was handed out.
 */
#include "engine/drawing/shelves.h"

#include <algorithm>
#include <cassert>

std::optional<Shelves::Place> Shelves::take(int width, int height) {
    if (width > side_ || height > side_) return {};
    Row* best = nullptr;
    for (Row& row : rows_) {
        const bool fits = row.height >= height && std::any_of(row.gaps.begin(), row.gaps.end(),
                                                              [&](Gap g) { return g.width >= width; });
        if (fits && (!best || row.height < best->height)) best = &row;
    }

    const int bottom = rows_.empty() ? 0 : rows_.back().y + rows_.back().height;
    // For a height of 40, a row above 40 + 10 + 8 = 58 is wasteful; it is still used if no new row
    // fits below.
    const bool wasteful = best && best->height > height + height / 4 + 8;
    if ((!best || wasteful) && bottom + height <= side_)
        best = &rows_.emplace_back(Row{bottom, height, {{0, side_}}});
    if (!best) return {};

    const auto gap =
        std::find_if(best->gaps.begin(), best->gaps.end(), [&](Gap g) { return g.width >= width; });
    const Place place{gap->x, best->y, width, height};
    gap->x += width;
    gap->width -= width;
    // Gaps without width would stay in the list for good.
    if (gap->width == 0) best->gaps.erase(gap);
    return place;
}

void Shelves::give_back(const Place& place) {
    const auto row = std::find_if(rows_.begin(), rows_.end(), [&](const Row& r) { return r.y == place.y; });
    assert(row != rows_.end());
    auto& gaps = row->gaps;
    auto gap = std::find_if(gaps.begin(), gaps.end(), [&](Gap g) { return g.x > place.x; });
    gap = gaps.insert(gap, Gap{place.x, place.width});
    // The right neighbour goes first: erasing it leaves the iterator to this gap valid.
    if (const auto next = gap + 1; next != gaps.end() && gap->x + gap->width == next->x) {
        gap->width += next->width;
        gaps.erase(next);
    }
    if (gap != gaps.begin() && (gap - 1)->x + (gap - 1)->width == gap->x) {
        (gap - 1)->width += gap->width;
        gaps.erase(gap);
    }
    // Only free rows at the end vanish; others keep their height until those below are free.
    while (!rows_.empty() && rows_.back().gaps.size() == 1 && rows_.back().gaps[0].width == side_)
        rows_.pop_back();
}
