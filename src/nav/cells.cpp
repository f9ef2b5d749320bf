#include "nav/cells.h"

#include <algorithm>

namespace {

constexpr std::uint64_t ALL = ~std::uint64_t{0};

}  // namespace

Cells::Cells(int side) : side_(side), stride_((side + 63) / 64) {
    words_.resize(static_cast<std::size_t>(stride_ * side));
    if (const int rest = side % 64; rest != 0)
        for (int y = 0; y < side; ++y) word({side - 1, y}) = ALL << rest;
}

template <class Change>
void Cells::change_row(int y, int from, int to, Change change) {
    for (int x = from - from % 64; x <= to; x += 64) {
        const std::uint64_t begin = x < from ? ALL << (from - x) : ALL;
        const std::uint64_t end = to - x < 63 ? ~(ALL << (to - x + 1)) : ALL;
        change(place({x, y}), begin & end);
    }
}

void Cells::add_row(int y, int from, int to) {
    if (y < 0 || y >= side_) return;
    change_row(y, std::max(from, 0), std::min(to, side_ - 1),
               [this](std::size_t place, std::uint64_t mask) { words_[place] |= mask; });
}

void Cells::add(std::span<const std::uint8_t> bytes) {
    for (int y = 0; y < side_; ++y) {
        const std::uint8_t* const row = &bytes[static_cast<std::size_t>(y * side_)];
        for (int x = 0; x < side_; x += 64) {
            std::uint64_t held = 0;
            const int count = std::min(64, side_ - x);
            for (int i = 0; i < count; ++i) held |= std::uint64_t{row[x + i] != 0} << i;
            word({x, y}) |= held;
        }
    }
}

void Cells::copy(const Cells& other, const CellBox& area) {
    for (int y = area.from.y; y <= area.to.y; ++y)
        change_row(y, area.from.x, area.to.x, [&](std::size_t place, std::uint64_t mask) {
            words_[place] = (words_[place] & ~mask) | (other.words_[place] & mask);
        });
}

std::uint64_t Cells::row(Cell c) const {
    if (c.y < 0 || c.y >= side_ || c.x >= side_ || c.x <= -64) return ALL;
    if (c.x < 0) return word({0, c.y}) << -c.x | ~(ALL << -c.x);
    const int shift = c.x % 64;
    if (shift == 0) return word(c);
    const std::uint64_t next = c.x / 64 + 1 < stride_ ? word({c.x + 64 - shift, c.y}) : ALL;
    return word(c) >> shift | next << (64 - shift);
}

bool Cells::clear(Vec2 from, Vec2 to) const {
    constexpr double TOUCH = 1e-9;  // so near it counts as touched, since the way may pass right at a corner
    if (to.y < from.y) std::swap(from, to);
    const int first = math::to_int(std::floor(from.y + 0.5)), last = math::to_int(std::floor(to.y + 0.5));
    const double slope = first == last ? 0 : (to.x - from.x) / (to.y - from.y);
    double left = from.x, left_touch = 0;
    for (int y = first; y <= last; ++y) {
        const double right = y == last ? to.x : from.x + (y + 0.5 - from.y) * slope;
        const double right_touch = y == last ? 0 : TOUCH;
        const double least = std::min(left - left_touch, right - right_touch);
        const double most = std::max(left + left_touch, right + right_touch);
        const int end = math::to_int(std::floor(most + 0.5));
        for (int x = math::to_int(std::floor(least + 0.5)); x <= end; x += 64) {
            const std::uint64_t passed = end - x >= 63 ? ALL : ~(ALL << (end - x + 1));
            if ((row({x, y}) & passed) != 0) return false;
        }
        left = right, left_touch = right_touch;
    }
    return true;
}

bool touches(Cell cell, Vec2 a, Vec2 b) {
    const Rect square = Rect::around(cell.middle(), cell.middle()).grown(0.5);
    if (!Rect::around(a, b).touches(square)) return false;
    // Then it does unless all corners lie on one side.
    const auto side = [=](double x, double y) { return (b - a).cross(Vec2{x, y} - a); };
    const auto [least, most] =
        std::minmax({side(square.left, square.top), side(square.right, square.top),
                     side(square.left, square.bottom), side(square.right, square.bottom)});
    return least <= 0 && most >= 0;
}
