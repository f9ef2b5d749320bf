#include "kingdom/forest_ground.h"

#include <algorithm>

#include "base/smoothstep.h"
#include "content/data.h"
#include "content/object_traits.h"
#include "content/world.h"
#include "kingdom/forest_taste.h"
#include "kingdom/grid.h"

namespace {

using grid::at;

/// Noise in octaves of smooth squares. It is computed for every second cell of the map, in both directions.
class Patches {
  public:
    Patches(int w, std::uint32_t seed, std::initializer_list<int> spans) : half_((w + 1) / 2) {
        values_.resize(at(half_) * at(half_));
        double total = 0, height = 1;
        for (const int span : spans) {
            add(seed, w, span, height);
            total += height;
            height /= 2;
            seed += 1013;
        }
        for (float& value : values_) value = static_cast<float>(value / total);
    }
    double of(int x, int y) const { return values_[at(y / 2 * half_ + x / 2)]; }

  private:
    /// From 0 to 1.
    static double scatter(int x, int y, std::uint32_t seed) {
        std::uint32_t h = static_cast<std::uint32_t>(x) * 374761393u +
                          static_cast<std::uint32_t>(y) * 668265263u + seed * 144665u + 1376312589u;
        h = (h ^ (h >> 13)) * 1274126177u;
        h ^= h >> 16;
        return (h & 0xffff) / 65535.0;
    }

    void add(std::uint32_t seed, int w, int span, double height) {
        const int side = (w + span - 1) / span + 2;
        std::vector<float> corners(at(side) * at(side));
        for (int i = 0; i < side * side; ++i)
            corners[at(i)] = static_cast<float>(2 * scatter(i % side, i / side, seed) - 1);
        for (int y = 0; y < half_; ++y) {
            const int row = 2 * y / span;
            const double down = math::smoothstep(0, span, 2 * y % span);
            for (int x = 0; x < half_; ++x) {
                const int corner = row * side + 2 * x / span;
                const double right = math::smoothstep(0, span, 2 * x % span);
                const double above = math::lerp(corners[at(corner)], corners[at(corner + 1)], right);
                const double below =
                    math::lerp(corners[at(corner + side)], corners[at(corner + side + 1)], right);
                float& value = values_[at(y * half_ + x)];
                value = static_cast<float>(value + height * math::lerp(above, below, down));
            }
        }
    }

    int half_;
    std::vector<float> values_;
};

/// For each cell of the map, how far the nearest of some lines is, up to a limit.
class Distances {
  public:
    Distances(int w, double limit) : w_(w), limit_(limit) {
        values_.assign(at(w) * at(w), static_cast<float>(limit));
    }

    /// Measures from points along the line, at most a cell apart.
    void add(const WaterLine& line) {
        for (std::size_t i = 1; i < line.points.size(); ++i) {
            const Vec2 from = line.points[i - 1], to = line.points[i];
            const int steps = std::max(1, math::to_int(std::ceil(from.distance(to))));
            for (int step = 0; step < steps; ++step) add(from.lerp(to, 1.0 * step / steps));
        }
    }

    double operator[](int cell) const { return values_[at(cell)]; }

  private:
    void add(Vec2 p) {
        grid::around(w_, p, limit_, [&](int cell, double away) {
            float& value = values_[at(cell)];
            if (away < 1.0 * value * value) value = static_cast<float>(std::sqrt(away));
        });
    }

    int w_;
    double limit_;
    std::vector<float> values_;
};

struct Land {
    Zone zone = THRONE;
    Race race = Race::none;

    bool operator==(const Land&) const = default;
};

/// In some lands rocks and swamps take the place of forest; the noise says where.
FieldMask::Kind kind_in(Land land, double noise) {
    if (land == Land{RING_II, Race::elves} && noise > -0.1) return FieldMask::SWAMP;
    const bool is_rocky = land.zone == RING_III || (land == Land{RING_II, Race::dwarves} && noise > 0);
    return is_rocky ? FieldMask::ROCKS : FieldMask::FOREST;
}

/// Which land the map's cells belong to, in blocks of 4 x 4.
class LandBlocks {
  public:
    explicit LandBlocks(const Terrain& terrain) : terrain_(terrain), row_((terrain.size() + 1) / BLOCK + 2) {
        // On a large map most groups of 4 x 4 blocks lie wholly within one land.
        const bool is_large = row_ > 100;
        const int coarse_row = row_ / BLOCK + 2;
        std::vector<Land> coarse;
        for (int i = 0; i < coarse_row * coarse_row; ++i)
            coarse.push_back(land_at(i % coarse_row, i / coarse_row, BLOCK * BLOCK));
        for (int y = 0; y < row_; ++y)
            for (int x = 0; x < row_; ++x) {
                const Land* const corner = &coarse[at(y / BLOCK * coarse_row + x / BLOCK)];
                const bool is_whole = is_large && corner[0] == corner[1] && corner[0] == corner[coarse_row] &&
                                      corner[0] == corner[coarse_row + 1];
                blocks_.push_back(is_whole ? corner[0] : land_at(x, y, BLOCK));
            }
    }

    Land of(int x, int y) const { return blocks_[at(y / BLOCK * row_ + x / BLOCK)]; }
    /// Whether another land begins beside the block.
    bool is_seam(int x, int y) const {
        x /= BLOCK, y /= BLOCK;
        if (x == 0 || y == 0 || x == row_ - 1 || y == row_ - 1) return false;
        const Land* const here = &blocks_[at(y * row_ + x)];
        return here[-1] != *here || here[1] != *here || here[-row_] != *here || here[row_] != *here;
    }

  private:
    static constexpr int BLOCK = 4;

    Land land_at(int x, int y, int cells) const {
        const Vec2 p{1.0 * x * cells + 2, 1.0 * y * cells + 2};
        return {terrain_.zones.zone_of(p), terrain_.zones.sector_of(p)};
    }

    const Terrain& terrain_;
    int row_;
    std::vector<Land> blocks_;
};

/// The cells on which nothing grows, since something stands there or an army has to pass.
std::vector<std::uint8_t> clear_ground(const Terrain& terrain, std::span<const MapObject> objects) {
    const int w = terrain.size() + 1;
    std::vector<std::uint8_t> clear(at(w) * at(w));
    const auto mark = [&](Vec2 p, double r) {
        grid::around(w, p, r, [&](int cell, double away) { clear[at(cell)] |= away < r * r; });
    };
    constexpr double HEAD = 5;  // woods before a bridge would look as if the way were closed
    const double gate_r = data().world.rings.field.gate_r;
    for (const MapObject& object : objects) mark(object.at(), traits_of(object.kind).clearing);
    for (const WaterLine& line : terrain.lines()) {
        for (const Bridge& bridge : line.bridges)
            for (const auto& [place, r] : {std::pair{bridge.p, gate_r}, {bridge.a, HEAD}, {bridge.b, HEAD}})
                mark(place, r);
        for (const Vec2 gap : line.gaps) mark(gap, gate_r);
    }
    return clear;
}

}  // namespace

ForestGround::ForestGround(const Terrain& terrain, std::int64_t seed, std::span<const MapObject> objects) {
    const int w = terrain.size() + 1;
    const ForestTaste taste(data().world.rings.field);
    const auto noise = static_cast<std::uint32_t>(seed * 31 + 977);
    const Patches big(w, noise, {40, 20, 10, 5}), small(w, noise + 7, {8, 4, 2});
    Distances ridge(w, ForestTaste::RIDGE), wall(w, ForestTaste::WALL), river(w, ForestTaste::RIVER);
    for (const WaterLine& line : terrain.ridges()) (line.wall ? wall : ridge).add(line);
    for (const WaterLine& line : terrain.rivers()) river.add(line);
    const auto wet = water::water_mask(terrain.rivers(), w, w).solid;
    const auto solid = water::water_mask(terrain.lines(), w, w).solid;
    const auto clear = clear_ground(terrain, objects);
    const LandBlocks lands(terrain);

    scores.assign(solid.size(), NOWHERE);
    kinds.assign(solid.size(), FieldMask::FOREST);
    for (int cell = 0; cell < w * w; ++cell) {
        if (wet[at(cell)]) continue;
        ++land;
        rock += solid[at(cell)];
        const int x = cell % w, y = cell / w;
        const Land here = lands.of(x, y);
        kinds[at(cell)] = kind_in(here, small.of(x, y));
        if (solid[at(cell)] || clear[at(cell)] || here.zone == THRONE) continue;
        scores[at(cell)] = taste.score({.ridge = ridge[cell],
                                        .wall = wall[cell],
                                        .river = river[cell],
                                        .on_seam = lands.is_seam(x, y),
                                        .big = big.of(x, y),
                                        .small = small.of(x, y),
                                        .among_homes = here.zone == RING_I});
    }
}
