#include "nav/cell_search.h"

#include <algorithm>
#include <array>
#include <functional>

namespace {

struct Step {
    Cell by;
    int cost;
    unsigned needs;  ///< which of the eight cells around have to be open, a bit for each
};
/// The cells around are numbered row by row.
constexpr std::array<Step, 8> STEPS{{{{-1, -1}, steps::DIAGONAL, 0b00'001'011},
                                     {{0, -1}, steps::STRAIGHT, 0b00'000'010},
                                     {{1, -1}, steps::DIAGONAL, 0b00'010'110},
                                     {{-1, 0}, steps::STRAIGHT, 0b00'001'000},
                                     {{1, 0}, steps::STRAIGHT, 0b00'010'000},
                                     {{-1, 1}, steps::DIAGONAL, 0b01'101'000},
                                     {{0, 1}, steps::STRAIGHT, 0b01'000'000},
                                     {{1, 1}, steps::DIAGONAL, 0b11'010'000}}};

unsigned open_around(const Cells& closed, Cell cell) {
    const auto row = [&](int y) { return static_cast<unsigned>(~closed.row(cell + Cell{-1, y}) & 0b111); };
    const unsigned beside = row(0);
    return row(-1) | (beside & 1) << 3 | (beside & 4) << 2 | row(1) << 5;
}

}  // namespace

std::vector<Cell> CellSearch::way(const Cells& closed, const CellBox& box, Cell from, Cell to, int most,
                                  std::span<const Jump> jumps) {
    const auto place = [&box](Cell cell) {
        return static_cast<std::size_t>((cell.y - box.from.y) * box.width() + cell.x - box.from.x);
    };
    visits_.assign(static_cast<std::size_t>(box.width() * box.height()), {});
    queue_.clear();
    const auto reach = [&](Cell cell, int cost, std::size_t step) {
        Visit& visit = visits_[place(cell)];
        const int rest = steps::between(cell, to);
        if (visit.settled || cost >= visit.cost || cost + rest > most) return;
        visit.cost = cost, visit.step = static_cast<std::uint8_t>(step);
        // Among equals the one that is nearest to the goal comes first.
        queue_.push_back(static_cast<std::uint64_t>(cost + rest) << 42 |
                         static_cast<std::uint64_t>(rest) << 21 | place(cell));
        std::push_heap(queue_.begin(), queue_.end(), std::greater());
    };
    reach(from, 0, 0);
    while (!queue_.empty()) {
        std::pop_heap(queue_.begin(), queue_.end(), std::greater());
        const int at = static_cast<int>(queue_.back() & 0x1fffff);
        queue_.pop_back();
        Visit& visit = visits_[static_cast<std::size_t>(at)];
        if (visit.settled) continue;
        visit.settled = true;
        const Cell cell = box.from + Cell{at % box.width(), at / box.width()};
        if (cell == to) {
            cost_ = visit.cost;
            std::vector<Cell> way{to};
            for (Cell at = to; at != from;) {
                const std::uint8_t step = visits_[place(at)].step;
                at = step < STEPS.size() ? at - STEPS[step].by : jumps[step - STEPS.size()].from;
                if (at == from || visits_[place(at)].step != step) way.push_back(at);
            }
            std::reverse(way.begin(), way.end());
            return way;
        }
        for (std::size_t i = 0; i < jumps.size(); ++i)
            if (jumps[i].from == cell && box.holds(jumps[i].to))
                reach(jumps[i].to, visit.cost + jumps[i].cost, STEPS.size() + i);
        if (closed.has(cell)) continue;
        const unsigned open = open_around(closed, cell);
        for (std::size_t i = 0; i < STEPS.size(); ++i)
            if (const Cell next = cell + STEPS[i].by; (STEPS[i].needs & ~open) == 0 && box.holds(next))
                reach(next, visit.cost + STEPS[i].cost, i);
    }
    return {};
}
