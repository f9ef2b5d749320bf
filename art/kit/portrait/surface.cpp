#include "surface.h"

#include <array>

#include "threads.h"

namespace {

constexpr int CELLS = 8;            // a block's side
constexpr int CORNERS = CELLS + 2;  // it looks one cell over its lower edges, to meet its neighbours
/// Blended shapes tell distances that are a little off.
constexpr float DOUBT = 1.2F;

struct Block {
    Vec low;
    float cell;
};

/// Halves space until blocks are left that the skin may cross.
void find_blocks(const Shape& shape, Vec middle, float half, float cell, std::vector<Block>& found) {
    if (std::abs(shape(middle)) > half * 1.733F * DOUBT + cell) return;
    if (half <= cell * CELLS * 0.501F) {
        found.push_back({middle - Vec{half, half, half}, cell});
        return;
    }
    const float quarter = half / 2;
    for (int i = 0; i < 8; ++i) {
        const Vec step{i & 1 ? quarter : -quarter, i & 2 ? quarter : -quarter, i & 4 ? quarter : -quarter};
        find_blocks(shape, middle + step, quarter, cell, found);
    }
}

/// One block's share of the skin: a point in every crossed cell, a square around every crossed edge.
class Skin {
  public:
    Skin(const Shape& shape, const Block& block) : block_(block) {
        bool inside = false, outside = false;
        for (int i = 0; i < CORNERS * CORNERS * CORNERS; ++i) {
            const int x = i % CORNERS, y = i / CORNERS % CORNERS, z = i / CORNERS / CORNERS;
            far_[static_cast<std::size_t>(i)] = shape(corner(x, y, z));
            (far_[static_cast<std::size_t>(i)] < 0 ? inside : outside) = true;
        }
        crossed_ = inside && outside;
    }

    void add_to(std::vector<Triangle>& all) const {
        if (!crossed_) return;
        for (int z = 1; z <= CELLS; ++z) {
            for (int y = 1; y <= CELLS; ++y) {
                for (int x = 1; x <= CELLS; ++x) {
                    const bool here = far(x, y, z) < 0;
                    if (here != (far(x + 1, y, z) < 0))
                        square(all, {x, y, z}, {x, y - 1, z}, {x, y - 1, z - 1}, {x, y, z - 1});
                    if (here != (far(x, y + 1, z) < 0))
                        square(all, {x, y, z}, {x - 1, y, z}, {x - 1, y, z - 1}, {x, y, z - 1});
                    if (here != (far(x, y, z + 1) < 0))
                        square(all, {x, y, z}, {x - 1, y, z}, {x - 1, y - 1, z}, {x, y - 1, z});
                }
            }
        }
    }

  private:
    using Cell = std::array<int, 3>;

    float far(int x, int y, int z) const {
        return far_[static_cast<std::size_t>((z * CORNERS + y) * CORNERS + x)];
    }
    Vec corner(int x, int y, int z) const {
        return block_.low +
               Vec{static_cast<float>(x - 1), static_cast<float>(y - 1), static_cast<float>(z - 1)} *
                   block_.cell;
    }
    void square(std::vector<Triangle>& all, Cell a, Cell b, Cell c, Cell d) const {
        const Vec pa = point(a), pb = point(b), pc = point(c), pd = point(d);
        all.push_back({pa, pb, pc});
        all.push_back({pa, pc, pd});
    }
    /// The middle of the places where the skin cuts the cell's edges.
    Vec point(Cell c) const {
        Vec sum;
        float count = 0;
        const auto edge = [&](Cell from, Cell to) {
            const float a = far(c[0] + from[0], c[1] + from[1], c[2] + from[2]);
            const float b = far(c[0] + to[0], c[1] + to[1], c[2] + to[2]);
            if ((a < 0) == (b < 0)) return;
            sum += mix(corner(c[0] + from[0], c[1] + from[1], c[2] + from[2]),
                       corner(c[0] + to[0], c[1] + to[1], c[2] + to[2]), a / (a - b));
            ++count;
        };
        for (int i = 0; i < 4; ++i) {
            const int u = i & 1, v = i >> 1;
            edge({0, u, v}, {1, u, v});
            edge({u, 0, v}, {u, 1, v});
            edge({u, v, 0}, {u, v, 1});
        }
        return sum / std::max(count, 1.F);
    }

    Block block_;
    std::array<float, CORNERS * CORNERS * CORNERS> far_{};
    bool crossed_;
};

}  // namespace

std::vector<Triangle> surface_of(const Shape& shape, Space space, float cell) {
    const Vec middle = (space.low + space.high) / 2;
    float half = cell * CELLS / 2;
    while (half < (space.high - middle).most()) half *= 2;
    std::vector<Block> blocks;
    find_blocks(shape, middle, half, cell, blocks);

    constexpr int SHARE = 32;
    const int count = static_cast<int>(blocks.size());
    std::vector<std::vector<Triangle>> shares(static_cast<std::size_t>((count + SHARE - 1) / SHARE));
    side_by_side(static_cast<int>(shares.size()), [&](int share) {
        for (int i = share * SHARE; i < std::min(count, (share + 1) * SHARE); ++i)
            Skin(shape, blocks[static_cast<std::size_t>(i)]).add_to(shares[static_cast<std::size_t>(share)]);
    });
    // One after the other, so that hair which is strewn over them always finds the same order.
    std::vector<Triangle> all;
    for (const auto& share : shares) all.insert(all.end(), share.begin(), share.end());
    return all;
}
