/*
 * Turns rivers and bridges into closed cells, decks and numbered lands. The constructor works in a
 * fixed order: water is closed first, then bridges are checked against it, then the middles of the
 * lines are closed, and lands are counted last. Lands are stored as runs of open cells, row by
 * row, which later lookups search.
 */
#include "nav/decks.h"

#include <algorithm>
#include <bit>
#include <numeric>

namespace {

/// All cells whose middle lies within `reach` of a line.
std::vector<Cell> band(const CellBox& map, Vec2 a, Vec2 b, double reach) {
    std::vector<Cell> cells;
    const Rect area = Rect::around(a, b).grown(reach);
    // Clipping to the map keeps the cells valid as indices into the masks.
    const CellBox box =
        CellBox{Cell::at({area.left, area.top}), Cell::at({area.right, area.bottom})}.within(map);
    for (int y = box.from.y; y <= box.to.y; ++y)
        for (int x = box.from.x; x <= box.to.x; ++x)
            if (geometry::segment_distance({1.0 * x, 1.0 * y}, a, b) <= reach) cells.push_back({x, y});
    return cells;
}

}  // namespace

Decks::Decks(const Terrain& terrain, Cells& closed) {
    constexpr double OUT = 0.3;  // how far the ends lie beyond the banks
    const int side = closed.side();
    const WaterMask mask = water::water_mask(terrain.lines(), side, side);
    const auto marked = [side](const std::vector<std::uint8_t>& grid, Cell cell) {
        return grid[static_cast<std::size_t>(cell.y * side + cell.x)] != 0;
    };
    // Must come before the bridges, whose ends are tested against the closed cells.
    closed.add(mask.solid);

    for (const WaterLine& line : terrain.lines())
        for (const Bridge& bridge : line.bridges) {
            const Vec2 along = (bridge.b - bridge.a).normalised();
            Deck deck{bridge.id, {bridge.a - along * OUT, bridge.b + along * OUT}, {}, {}};
            if (closed.has(deck.cell(0)) || closed.has(deck.cell(1))) continue;  // it leads off the map
            deck.cells = band(closed.map(), bridge.a - along * 1.2, bridge.b + along * 1.2, 1);
            deck.keep = band(closed.map(), bridge.a - along * 5, bridge.b + along * 5, 3);
            // Of the wide band, only cells marked in the water's own keep mask remain.
            std::erase_if(deck.keep, [&](Cell cell) { return !marked(mask.keep, cell); });
            decks_.push_back(std::move(deck));
        }
    close_middles(terrain, closed);
    // Any cell closed after this would still count as part of its land.
    number_lands(closed);
}

void Decks::close_middles(const Terrain& terrain, Cells& closed) {
    for (const WaterLine& line : terrain.lines())
        for (std::size_t i = 1; i < line.points.size(); ++i) {
            const Vec2 a = line.points[i - 1], b = line.points[i];
            for (const Cell cell : band(closed.map(), a, b, 0.75))
                if (touches(cell, a, b)) closed.set(cell, true);
        }
}

const Deck* Decks::under(Vec2 place) const {
    const Cell cell = Cell::at(place);
    const auto bears = [&](const Deck& deck) {
        // The dot product grows from 0 at the first end to the squared length at the second, so
        // places beyond either end are refused even on a deck cell.
        const Vec2 way = deck.ends[1] - deck.ends[0];
        const double along = way.dot(place - deck.ends[0]);
        return along > 0 && along < way.dot(way) && std::ranges::find(deck.cells, cell) != deck.cells.end();
    };
    const auto deck = std::ranges::find_if(decks_, bears);
    return deck == decks_.end() ? nullptr : &*deck;
}

// A row with open cells 0 to 3 and 6 to 8 gives two runs; a run over 2 to 7 below joins them into
// one land.
void Decks::number_lands(const Cells& closed) {
    // Runs that touch a run of the row above join its land.
    std::vector<std::size_t> joined;
    // Follows the links to the first run of a land and shortens them on the way.
    const auto first_of = [&joined](std::size_t run) {
        while (joined[run] != run) run = joined[run] = joined[joined[run]];
        return run;
    };
    std::size_t above = 0;
    for (int y = 0; y < closed.side(); ++y) {
        const std::size_t begin = runs_.size();
        starts_.push_back(begin);
        for (int x = 0; x < closed.side();) {
            // 64 cells at once; those beyond the edge are closed.
            const std::uint64_t shut = closed.row({x, y});
            // Skips all closed cells at the front of the word in one go.
            if (const int open = std::countr_one(shut); open > 0) {
                x += open;
                continue;
            }
            const int from = x;
            while (!closed.has({x, y})) x += std::countr_zero(closed.row({x, y}));
            runs_.push_back({from, x, 0});
        }
        joined.resize(runs_.size());
        std::iota(joined.begin() + static_cast<std::ptrdiff_t>(begin), joined.end(), begin);
        for (std::size_t run = begin; run < runs_.size(); ++run)
            for (std::size_t other = above; other < begin; ++other)
                if (runs_[run].begin < runs_[other].end && runs_[other].begin < runs_[run].end) {
                    const std::size_t one = first_of(run), two = first_of(other);
                    // The lower number stays first, so the first run of a land precedes its others
                    // and has its number by the time they copy it below.
                    joined[std::max(one, two)] = std::min(one, two);
                }
        above = begin;
    }
    // One more start closes the last row, so each row ends where the next begins.
    starts_.push_back(runs_.size());
    for (std::size_t run = 0; run < runs_.size(); ++run)
        runs_[run].land = joined[run] == run ? ++lands_ : runs_[first_of(run)].land;
}

// The row must lie on the map. Closed cells are in no run and get 0, while lands count from 1.
int Decks::land_of(Cell cell) const {
    const auto row = static_cast<std::size_t>(cell.y);
    for (std::size_t run = starts_[row]; run < starts_[row + 1]; ++run)
        if (cell.x >= runs_[run].begin && cell.x < runs_[run].end) return runs_[run].land;
    return 0;
}
