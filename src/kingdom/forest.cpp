#include "kingdom/forest.h"

#include <algorithm>

#include "kingdom/base_objects.h"
#include "kingdom/forest_ground.h"
#include "kingdom/forest_ways.h"
#include "kingdom/holy.h"
#include "kingdom/painted_forest.h"
#include "kingdom/spawn.h"

namespace {

using Cells = std::vector<std::uint8_t>;
using grid::at;

const ForestRules& rules() { return data().world.rings.field; }

/// Too small or too narrow to look like more than a flaw.
bool is_speck(const Pieces::Piece& piece) {
    return piece.size < rules().speck_n || piece.right - piece.left + 1 < rules().speck_side ||
           piece.bottom - piece.top + 1 < rules().speck_side;
}

/// The forest while it grows: a byte for each cell of the map.
class Growth {
  public:
    Growth(int w, const ForestGround& ground) : w_(w), ground_(ground), cells_(at(w) * at(w)) {}

    Cells& cells() { return cells_; }

    /// Takes the best cells until the rules' share of the land is covered. Cells with the same score are all
    /// taken or none.
    void take_best() {
        const std::vector<int>& scores = ground_.scores;
        const int wanted = math::to_int(math::round(ground_.land * (1 - rules().share))) - ground_.rock;
        int least = std::numeric_limits<int>::max(), most = ForestGround::NOWHERE;
        for (const int score : scores)
            if (score != ForestGround::NOWHERE) least = std::min(least, score), most = std::max(most, score);
        if (most == ForestGround::NOWHERE) return;
        std::vector<int> counts(at(most - least) + 1);
        for (const int score : scores)
            if (score != ForestGround::NOWHERE) ++counts[at(score - least)];
        int from = most + 1;
        for (int taken = 0; from - 1 > least; --from) {
            taken += counts[at(from - 1 - least)];
            if (taken > wanted) break;
        }
        for (std::size_t cell = 0; cell < scores.size(); ++cell) cells_[cell] = scores[cell] >= from;
    }

    void paint(const Cells& painted) {
        for (int cell = 0; cell < w_ * w_; ++cell)
            cells_[at(cell)] = painted[at(cell)] && ground_.can_grow(cell);
    }

    /// Each cell follows the majority of itself and the eight around it.
    void smooth() {
        const Cells before = cells_;
        const auto row_sum = [&](int x, int y) {
            if (y < 0 || y >= w_) return 0;
            const std::uint8_t* const cell = &before[at(y * w_ + x)];
            return (x > 0 ? cell[-1] : 0) + cell[0] + (x + 1 < w_ ? cell[1] : 0);
        };
        for (int y = 0; y < w_; ++y)
            for (int x = 0; x < w_; ++x) {
                const int sum = row_sum(x, y - 1) + row_sum(x, y) + row_sum(x, y + 1);
                cells_[at(y * w_ + x)] = sum >= 5 && ground_.can_grow(y * w_ + x);
            }
    }

    /// Joins specks of forest to patches close by, and removes those that stay alone.
    void clear_specks() {
        const auto is_forest = [this](int cell) { return cells_[at(cell)] != 0; };
        const Pieces patches(w_, is_forest);
        std::vector<int> joints;
        for (int cell = 0; cell < w_ * w_; ++cell)
            if (patches[cell] && is_speck(patches.piece(patches[cell])))
                for (const auto& [dx, dy] :
                     {std::pair{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}})
                    add_joint(patches, cell, dx, dy, joints);
        for (const int cell : joints) cells_[at(cell)] = 1;

        const Pieces joined(w_, is_forest);
        for (int cell = 0; cell < w_ * w_; ++cell)
            if (joined[cell] && is_speck(joined.piece(joined[cell]))) cells_[at(cell)] = 0;
    }

  private:
    /// Adds the cells that join a cell to the next patch in that direction, if it is near and forest can grow
    /// on all of them.
    void add_joint(const Pieces& patches, int cell, int dx, int dy, std::vector<int>& joints) const {
        std::vector<int> between;
        int x = cell % w_, y = cell / w_;
        while (true) {
            x += dx, y += dy;
            if (x < 0 || y < 0 || x >= w_ || y >= w_) return;
            // Corners don't join cells, so a diagonal goes aside before it goes down.
            if (dx && dy) between.push_back((y - dy) * w_ + x);
            const int to = y * w_ + x;
            if (patches[to] == patches[cell]) return;
            if (patches[to]) break;
            between.push_back(to);
            const int steps = std::max(std::abs(x - cell % w_), std::abs(y - cell / w_));
            if (steps > rules().speck_gap) return;
        }
        const auto can_be = [this](int other) { return cells_[at(other)] || ground_.can_grow(other); };
        if (std::all_of(between.begin(), between.end(), can_be))
            joints.insert(joints.end(), between.begin(), between.end());
    }

    const int w_;
    const ForestGround& ground_;
    Cells cells_;
};

/// Gives specks of one kind the kind that surrounds them.
void unite_kinds(Cells& kinds, int w) {
    for (const auto kind : {FieldMask::ROCKS, FieldMask::SWAMP, FieldMask::FOREST}) {
        const Pieces patches(w, [&](int cell) { return kinds[at(cell)] == kind; });
        const auto speck_at = [&](int cell) {
            return is_speck(patches.piece(patches[cell])) ? patches[cell] : 0;
        };
        std::vector<std::array<int, 4>> beside(at(patches.count()) + 1);
        for (int cell = 0; cell < w * w; ++cell)
            if (const int speck = speck_at(cell))
                grid::beside(w, cell, [&](int to) { ++beside[at(speck)][kinds[at(to)]]; });
        std::vector<std::uint8_t> most(beside.size(), kind);
        for (std::size_t speck = 0; speck < beside.size(); ++speck) {
            beside[speck][kind] = 0;
            for (const auto other : {FieldMask::FOREST, FieldMask::ROCKS, FieldMask::SWAMP})
                if (beside[speck][other] > beside[speck][most[speck]]) most[speck] = other;
        }
        for (int cell = 0; cell < w * w; ++cell)
            if (const int speck = speck_at(cell)) kinds[at(cell)] = most[at(speck)];
    }
}

}  // namespace

std::optional<FieldMask> forest::make(const Terrain& terrain, std::int64_t seed) {
    if (!terrain.is_ring()) return {};
    static const PaintedForest FIELD = PaintedForest::load("data/paint_field.json"),
                               DRAWN = PaintedForest::load("data/paint_drawn_1200.json");
    const Painted painted{FIELD.cells_for(terrain, seed), DRAWN.cells_for(terrain, seed)};
    const bool is_large = rules().on_size > 0 && terrain.size() >= rules().on_size;
    if (!tried.value_or(rules().on || is_large || !painted.field.empty())) return {};

    std::vector<MapObject> objects = base_objs(terrain, seed, !spawn::on(terrain));
    MapObjects placed;
    for (const MapObject& object : objects) placed.put(object);
    for (MapObject& site : holy::make(terrain, seed, placed, nullptr)) objects.push_back(std::move(site));
    return grow(terrain, seed, objects, painted);
}

FieldMask forest::grow(const Terrain& terrain, std::int64_t seed, std::span<const MapObject> objects,
                       const Painted& painted) {
    const int w = terrain.size() + 1;
    const ForestGround ground(terrain, seed, objects);
    Growth growth(w, ground);
    const bool is_wild = painted.field.empty() && painted.drawn.empty();
    const bool clears_specks = is_wild && terrain.size() >= rules().speck_size;
    if (is_wild)
        growth.take_best();
    else
        growth.paint(painted.field.empty() ? painted.drawn : painted.field);
    if (painted.field.empty()) growth.smooth();
    if (clears_specks) growth.clear_specks();

    ForestWays ways(terrain, growth.cells());
    std::vector<int> goals;
    for (const MapObject& object : objects) {
        const auto line = [w](double v) { return math::clamp(math::to_int(v), 0, w - 1); };
        goals.push_back(line(object.y) * w + line(object.x));
    }
    ways.open(std::move(goals));
    ways.open_clearings();

    FieldMask mask{.width = w, .decor = growth.cells(), .reach = ways.reach(), .keep = keep(terrain.size())};
    for (std::size_t cell = 0; cell < mask.decor.size(); ++cell)
        if (mask.decor[cell]) mask.decor[cell] = ground.kinds[cell];
    if (clears_specks) unite_kinds(mask.decor, w);
    const double covered = std::ssize(mask.decor) - mask.count(FieldMask::FIELD) + ground.rock;
    mask.share = 1 - covered / std::max(1, ground.land);
    mask.cuts = ways.cuts();
    mask.sign();
    return mask;
}

double forest::keep(int size) {
    constexpr int LARGE = 600;
    return size >= (rules().on_size > 0 ? rules().on_size : LARGE) ? rules().keep : 0;
}
