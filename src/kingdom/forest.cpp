#include "kingdom/forest.h"

#include <algorithm>

#include "kingdom/base_objects.h"
#include "kingdom/forest_taste.h"
#include "kingdom/holy.h"
#include "kingdom/pieces.h"
#include "kingdom/spawn.h"

namespace {

using Cells = std::vector<std::uint8_t>;

std::size_t at(int cell) { return static_cast<std::size_t>(cell); }

/// Open ground that an object has around it.
double clearing(ObjectKind kind) {
    switch (kind) {
        case ObjectKind::player:
        case ObjectKind::ai:
            return 6;
        case ObjectKind::holy:
        case ObjectKind::gate:
            return 5;
        case ObjectKind::boss:
            return 4;
        default:
            return 3.5;
    }
}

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
    static double scatter(std::uint32_t x, std::uint32_t y, std::uint32_t seed) {
        std::uint32_t h = x * 374761393u + y * 668265263u + seed * 144665u + 1376312589u;
        h = (h ^ (h >> 13)) * 1274126177u;
        h ^= h >> 16;
        return (h & 0xffff) / 65535.0;
    }

    void add(std::uint32_t seed, int w, int span, double height) {
        const int side = (w + span - 1) / span + 2;
        std::vector<float> corners(at(side) * at(side));
        for (int i = 0; i < side * side; ++i)
            corners[at(i)] = static_cast<float>(
                scatter(static_cast<std::uint32_t>(i % side), static_cast<std::uint32_t>(i / side), seed) *
                    2 -
                1);
        const auto ease = [](double t) { return t * t * (3 - 2 * t); };
        for (int y = 0; y < half_; ++y) {
            const int row = 2 * y / span;
            const double down = ease(1.0 * (2 * y % span) / span);
            for (int x = 0; x < half_; ++x) {
                const int corner = row * side + 2 * x / span;
                const double right = ease(1.0 * (2 * x % span) / span);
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
        const Vec2 middle = p.rounded();
        const int reach = math::to_int(std::ceil(limit_));
        const int x0 = math::to_int(middle.x), y0 = math::to_int(middle.y);
        for (int y = std::max(0, y0 - reach); y <= std::min(w_ - 1, y0 + reach); ++y)
            for (int x = std::max(0, x0 - reach); x <= std::min(w_ - 1, x0 + reach); ++x) {
                const double distance = (Vec2{1.0 * x, 1.0 * y} - p).length();
                float& value = values_[at(y * w_ + x)];
                if (distance < value) value = static_cast<float>(distance);
            }
    }

    int w_;
    double limit_;
    std::vector<float> values_;
};

/// Which land the map's cells belong to, in blocks of 4 x 4.
class LandBlocks {
  public:
    explicit LandBlocks(const Terrain& terrain) : terrain_(terrain), row_((terrain.size() + 1) / BLOCK + 2) {
        codes_.resize(at(row_) * at(row_));
        // On a large map most groups of 4 x 4 blocks lie wholly within one land.
        const bool is_large = row_ > 100;
        const int coarse_row = row_ / BLOCK + 2;
        std::vector<int> coarse(at(coarse_row) * at(coarse_row));
        for (int i = 0; i < coarse_row * coarse_row; ++i)
            coarse[at(i)] = code_at(i % coarse_row, i / coarse_row, BLOCK * BLOCK);
        for (int y = 0; y < row_; ++y)
            for (int x = 0; x < row_; ++x) {
                const int corner = y / BLOCK * coarse_row + x / BLOCK;
                const int code = coarse[at(corner)];
                const bool is_whole = is_large && code == coarse[at(corner + 1)] &&
                                      code == coarse[at(corner + coarse_row)] &&
                                      code == coarse[at(corner + coarse_row + 1)];
                codes_[at(y * row_ + x)] = is_whole ? code : code_at(x, y, BLOCK);
            }
    }

    static int code(Zone zone, std::size_t sector = 0) { return zone * 8 + static_cast<int>(sector); }
    int of(int x, int y) const { return codes_[at(y / BLOCK * row_ + x / BLOCK)]; }
    bool is_seam(int x, int y) const {
        x /= BLOCK, y /= BLOCK;
        if (x == 0 || y == 0 || x == row_ - 1 || y == row_ - 1) return false;
        const int* const here = &codes_[at(y * row_ + x)];
        return here[-1] != *here || here[1] != *here || here[-row_] != *here || here[row_] != *here;
    }

  private:
    static constexpr int BLOCK = 4;

    int code_at(int x, int y, int cells) const {
        const Vec2 p{1.0 * x * cells + 2, 1.0 * y * cells + 2};
        const Zone zone = terrain_.zones.zone_of(p);
        if (zone != RING_I && zone != RING_II) return code(zone);
        const auto& sectors = terrain_.zones.sectors;
        const Race race = terrain_.zones.sector_of(p);
        const auto found = std::find_if(sectors.begin(), sectors.end(),
                                        [race](const auto& sector) { return sector.race == race; });
        return code(zone, found == sectors.end() ? 7 : static_cast<std::size_t>(found - sectors.begin()));
    }

    const Terrain& terrain_;
    int row_;
    std::vector<int> codes_;
};

class Grower {
  public:
    Grower(const Terrain& terrain, std::int64_t seed, std::span<const MapObject> objects)
        : terrain_(terrain),
          objects_(objects),
          w_(terrain.size() + 1),
          lands_(terrain),
          small_(w_, seed_of(seed) + 7, {8, 4, 2}),
          solid_(water::water_mask(terrain.lines(), w_, w_).solid),
          decks_(decks()),
          islands_(w_, [this](int cell) { return !solid_[at(cell)] && !decks_[at(cell)]; }),
          came_from_(solid_.size(), -1) {
        forest_.resize(solid_.size());
        land_at_bridges();
        keep_clear();
        choose(Patches(w_, seed_of(seed), {40, 20, 10, 5}));
    }

    FieldMask grow(const forest::Painted& painted) {
        if (!painted.field.empty()) {
            paint(painted.field);
        } else {
            if (painted.drawn.empty())
                grow_best();
            else
                paint(painted.drawn);
            smooth();
        }
        const bool is_wild = painted.field.empty() && painted.drawn.empty();
        const bool without_specks = is_wild && terrain_.size() >= rules().speck_size;
        if (without_specks) clear_specks();
        open_ways();
        open_pockets();
        FieldMask mask = mask_of_kinds();
        if (without_specks) unite_kinds(mask.decor);
        const OpenLand land = open_land();
        mask.reach.resize(mask.decor.size());
        for (int cell = 0; cell < w_ * w_; ++cell)
            mask.reach[at(cell)] = (decks_[at(cell)] && !solid_[at(cell)]) ||
                                   (land.pieces[cell] && land.pieces[cell] == land.main_near(cell));
        const auto open = std::count(mask.decor.begin(), mask.decor.end(), FieldMask::FIELD);
        mask.share = land_ > 0 ? 1 - (std::ssize(mask.decor) - open + rock_) / (1.0 * land_) : 0;
        mask.sign();
        return mask;
    }

  private:
    static const ForestRules& rules() { return data().world.rings.field; }
    static std::uint32_t seed_of(std::int64_t seed) { return static_cast<std::uint32_t>(seed * 31 + 977); }

    /// Calls `use(cell, distance²)` for the cells around p, up to at least `r` away.
    template <class Use>
    void around(Vec2 p, double r, Use use) const {
        const int top = std::max(0, math::to_int(std::floor(p.y - r)));
        const int bottom = std::min(w_ - 1, math::to_int(std::ceil(p.y + r)));
        const int left = std::max(0, math::to_int(std::floor(p.x - r)));
        const int right = std::min(w_ - 1, math::to_int(std::ceil(p.x + r)));
        for (int y = top; y <= bottom; ++y)
            for (int x = left; x <= right; ++x)
                use(y * w_ + x, (Vec2{1.0 * x, 1.0 * y} - p).length_squared());
    }

    /// Marks where nothing grows: around objects, bridges and gaps.
    void keep_clear() {
        clear_.resize(solid_.size());
        const auto clear = [this](Vec2 p, double r) {
            around(p, r, [&](int cell, double away) { clear_[at(cell)] |= away < r * r; });
        };
        for (const MapObject& object : objects_) clear(object.at(), clearing(object.kind));
        for (const WaterLine& line : terrain_.lines()) {
            for (const Bridge& bridge : line.bridges) clear(bridge.p, rules().gate_r);
            for (const Vec2 gap : line.gaps) clear(gap, rules().gate_r);
        }
    }

    /// Finds the cells on which forest can grow, and how well it likes them.
    void choose(const Patches& big) {
        const ForestTaste taste(rules());
        const Cells wet = water::water_mask(terrain_.rivers(), w_, w_).solid;
        Distances ridge(w_, ForestTaste::RIDGE), wall(w_, ForestTaste::WALL), river(w_, ForestTaste::RIVER);
        for (const WaterLine& line : terrain_.ridges()) (line.wall ? wall : ridge).add(line);
        for (const WaterLine& line : terrain_.rivers()) river.add(line);

        scores_.assign(solid_.size(), NOWHERE);
        for (int cell = 0; cell < w_ * w_; ++cell) {
            if (wet[at(cell)]) continue;
            ++land_;
            if (solid_[at(cell)]) {
                ++rock_;
                continue;
            }
            const int x = cell % w_, y = cell / w_, land = lands_.of(x, y);
            if (clear_[at(cell)] || land == LandBlocks::code(THRONE)) continue;
            scores_[at(cell)] = taste.score({.ridge = ridge[cell],
                                             .wall = wall[cell],
                                             .river = river[cell],
                                             .on_seam = lands_.is_seam(x, y),
                                             .big = big.of(x, y),
                                             .small = small_.of(x, y),
                                             .among_homes = land < LandBlocks::code(RING_II)});
        }
    }
    bool can_grow(int cell) const { return scores_[at(cell)] != NOWHERE; }

    /// Takes the best cells until the rules' share of the land is covered. Cells with the same score are all
    /// taken or none.
    void grow_best() {
        const int wanted = math::to_int(math::round(land_ * (1 - rules().share))) - rock_;
        int least = std::numeric_limits<int>::max(), most = NOWHERE;
        for (const int score : scores_)
            if (score != NOWHERE) least = std::min(least, score), most = std::max(most, score);
        if (most == NOWHERE) return;
        std::vector<int> counts(at(most - least) + 1);
        for (const int score : scores_)
            if (score != NOWHERE) ++counts[at(score - least)];
        int from = most + 1;
        for (int taken = 0; from - 1 > least; --from) {
            taken += counts[at(from - 1 - least)];
            if (taken > wanted) break;
        }
        for (std::size_t cell = 0; cell < scores_.size(); ++cell) forest_[cell] = scores_[cell] >= from;
    }

    void paint(const Cells& cells) {
        for (int cell = 0; cell < w_ * w_; ++cell) forest_[at(cell)] = cells[at(cell)] && can_grow(cell);
    }

    /// Each cell follows the majority of itself and the eight around it.
    void smooth() {
        const Cells before = forest_;
        const auto row_sum = [&](int x, int y) {
            if (y < 0 || y >= w_) return 0;
            const std::uint8_t* const cell = &before[at(y * w_ + x)];
            return (x > 0 ? cell[-1] : 0) + cell[0] + (x + 1 < w_ ? cell[1] : 0);
        };
        for (int y = 0; y < w_; ++y)
            for (int x = 0; x < w_; ++x) {
                const int cell = y * w_ + x;
                forest_[at(cell)] =
                    can_grow(cell) && row_sum(x, y - 1) + row_sum(x, y) + row_sum(x, y + 1) >= 5;
            }
    }

    static bool is_speck(const Pieces::Piece& piece) {
        return piece.size < rules().speck_n || piece.right - piece.left + 1 < rules().speck_side ||
               piece.bottom - piece.top + 1 < rules().speck_side;
    }

    /// Joins tiny patches of forest to others close by, and removes those that stay alone.
    void clear_specks() {
        const auto is_forest = [this](int cell) { return forest_[at(cell)] != 0; };
        const Pieces patches(w_, is_forest);
        std::vector<int> joints;
        for (int cell = 0; cell < w_ * w_; ++cell)
            if (patches[cell] && is_speck(patches.piece(patches[cell])))
                for (const auto& [dx, dy] :
                     {std::pair{-1, -1}, {0, -1}, {1, -1}, {-1, 0}, {1, 0}, {-1, 1}, {0, 1}, {1, 1}})
                    add_joint(patches, cell, dx, dy, joints);
        std::erase_if(joints, is_forest);
        for (const int cell : joints) forest_[at(cell)] = 1;

        const Pieces joined(w_, is_forest);
        for (int cell = 0; cell < w_ * w_; ++cell)
            if (joined[cell] && is_speck(joined.piece(joined[cell]))) forest_[at(cell)] = 0;
    }

    /// Adds the cells that join a cell to the next patch in that direction, if it is near and forest can grow
    /// on all of them.
    void add_joint(const Pieces& patches, int cell, int dx, int dy, std::vector<int>& joints) const {
        const int x = cell % w_, y = cell / w_;
        const bool is_diagonal = dx && dy;
        std::vector<int> between;
        for (int step = 1; step <= rules().speck_gap + 1; ++step) {
            const int to_x = x + dx * step, to_y = y + dy * step;
            if (to_x < 0 || to_y < 0 || to_x >= w_ || to_y >= w_) return;
            // Corners don't join cells, so a diagonal goes down before it goes aside.
            if (is_diagonal) between.push_back((to_y - dy) * w_ + to_x);
            const int to = to_y * w_ + to_x;
            if (patches[to] == patches[cell]) return;
            if (patches[to]) break;
            between.push_back(to);
            if (step > rules().speck_gap) return;
        }
        const auto can_be = [this](int at_cell) { return forest_[at(at_cell)] || can_grow(at_cell); };
        if (std::all_of(between.begin(), between.end(), can_be))
            joints.insert(joints.end(), between.begin(), between.end());
    }

    struct Side {
        int cell;
        bool is_on_map;
    };
    std::array<Side, 4> sides(int cell) const {
        const int x = cell % w_, y = cell / w_;
        return {Side{cell - 1, x > 0}, {cell + 1, x + 1 < w_}, {cell - w_, y > 0}, {cell + w_, y + 1 < w_}};
    }

    Cells decks() const {
        Cells decks(solid_.size());
        for (const WaterLine& line : terrain_.lines())
            for (const Bridge& bridge : line.bridges) water::deck(decks, w_, w_, bridge, 1);
        return decks;
    }

    /// Finds the first cells on land before both ends of each bridge.
    void land_at_bridges() {
        const auto land = [this](Vec2 end, Vec2 way) {
            for (double ahead = 1.5; ahead < rules().gate_r; ahead += 0.5) {
                const Vec2 p = (end + way * ahead).rounded();
                if (p.x < 0 || p.y < 0 || p.x >= w_ || p.y >= w_) return;
                const int cell = math::to_int(p.y) * w_ + math::to_int(p.x);
                if (islands_[cell]) return landings_.push_back(cell);
            }
        };
        for (const WaterLine& line : terrain_.lines())
            for (const auto& [p, a, b, id, kind] : line.bridges) {
                const Vec2 along = (b - a).normalised();
                land(a, -along), land(b, along);
            }
    }

    /// The open land, and on each island between the waters its largest piece. Bridges join these.
    struct OpenLand {
        const Pieces& islands;
        Pieces pieces;
        std::vector<int> main;  ///< by island

        int main_near(int cell) const { return main[at(islands[cell])]; }
        bool is_cut_off(int place) const { return place != main_near(pieces.piece(place).first); }
    };
    OpenLand open_land() const {
        OpenLand land{islands_, {w_, [this](int cell) { return islands_[cell] && !forest_[at(cell)]; }}, {}};
        land.main.resize(at(islands_.count()) + 1);
        std::vector<bool> has_bridge(land.main.size());
        for (const int cell : landings_) has_bridge[at(islands_[cell])] = true;
        for (int place = 1; place <= land.pieces.count(); ++place) {
            const Pieces::Piece& piece = land.pieces.piece(place);
            const int island = islands_[piece.first];
            int& main = land.main[at(island)];
            if (has_bridge[at(island)] && piece.size > land.pieces.piece(main).size) main = place;
        }
        return land;
    }

    /// The shortest way through forest from a cell to a piece of open land, from its end back to the cell.
    std::vector<int> way_to(int start, const OpenLand& land, int piece) {
        std::vector<int> seen{start};
        came_from_[at(start)] = start;
        int found = -1;
        for (std::size_t i = 0; i < seen.size() && found < 0; ++i) {
            const int cell = seen[i];
            for (const auto& [to, is_on_map] : sides(cell)) {
                if (!is_on_map || !islands_[to] || came_from_[at(to)] >= 0) continue;
                came_from_[at(to)] = cell;
                seen.push_back(to);
                if (land.pieces[to] == piece) {
                    found = to;
                    break;
                }
            }
        }
        std::vector<int> way;
        for (int cell = found; cell >= 0; cell = came_from_[at(cell)]) {
            way.push_back(cell);
            if (cell == start) break;
        }
        for (const int cell : seen) came_from_[at(cell)] = -1;
        return way;
    }

    void cut(int cell) {
        const double r = rules().cut_r;
        around({1.0 * (cell % w_), 1.0 * (cell / w_)}, r, [&](int near, double away) {
            if (away <= r * r) forest_[at(near)] = 0;
        });
    }

    /// Cuts a way from a cell to the island's main land.
    void cut_way(int cell, const OpenLand& land) {
        const int own = land.pieces[cell];
        for (const int on_way : way_to(cell, land, land.main_near(cell)))
            if (own == 0 || land.pieces[on_way] != own) cut(on_way);
        ++cuts_;
    }

    /// Opens ways to the objects and bridges that forest encloses.
    void open_ways() {
        std::vector<int> goals = landings_;
        for (const MapObject& object : objects_) {
            const auto line = [this](double v) { return math::clamp(math::to_int(v), 0, w_ - 1); };
            const int cell = line(object.y) * w_ + line(object.x);
            if (islands_[cell] && !forest_[at(cell)]) goals.push_back(cell);
        }
        while (true) {
            const OpenLand land = open_land();
            std::vector<int> opened;
            for (const int cell : goals) {
                const int piece = land.pieces[cell], main = land.main_near(cell);
                if (!main || piece == main) continue;
                if (piece && std::find(opened.begin(), opened.end(), piece) != opened.end()) continue;
                opened.push_back(piece);
                cut_way(cell, land);
            }
            if (opened.empty()) return;
        }
    }

    /// Lets forest cover the small clearings that nobody can reach, and cuts ways to the large ones.
    void open_pockets() {
        const OpenLand land = open_land();
        const auto is_small = [&](int place) { return land.pieces.piece(place).size < rules().pocket_min; };
        for (int cell = 0; cell < w_ * w_; ++cell)
            if (const int place = land.pieces[cell]; place && is_small(place) && land.is_cut_off(place))
                forest_[at(cell)] = 1;
        for (int place = 1; place <= land.pieces.count(); ++place)
            if (const int first = land.pieces.piece(place).first;
                !is_small(place) && land.is_cut_off(place) && land.main_near(first))
                cut_way(first, land);
    }

    /// In each land the forest is of its own kind.
    FieldMask mask_of_kinds() const {
        const auto& sectors = terrain_.zones.sectors;
        const auto land_of = [&](Race race) {
            const auto found = std::find_if(sectors.begin(), sectors.end(),
                                            [race](const auto& sector) { return sector.race == race; });
            return found == sectors.end() ? -1 : LandBlocks::code(RING_II, at(found - sectors.begin()));
        };
        const int elves = land_of(Race::elves), dwarves = land_of(Race::dwarves);
        FieldMask mask{.w = w_, .decor = Cells(forest_.size()), .cuts = cuts_};
        for (int cell = 0; cell < w_ * w_; ++cell) {
            if (!forest_[at(cell)]) continue;
            const int land = lands_.of(cell % w_, cell / w_);
            const double noise = small_.of(cell % w_, cell / w_);
            if (land == elves && noise > -0.1)
                mask.decor[at(cell)] = FieldMask::SWAMP;
            else if (land == LandBlocks::code(RING_III) || (land == dwarves && noise > 0))
                mask.decor[at(cell)] = FieldMask::ROCKS;
            else
                mask.decor[at(cell)] = FieldMask::FOREST;
        }
        return mask;
    }

    /// Gives tiny patches of one kind the kind that surrounds them.
    void unite_kinds(Cells& kinds) const {
        for (const auto kind : {FieldMask::ROCKS, FieldMask::SWAMP, FieldMask::FOREST}) {
            const Pieces patches(w_, [&](int cell) { return kinds[at(cell)] == kind; });
            std::vector<std::array<int, 4>> votes(at(patches.count()) + 1);
            const auto is_tiny = [&](int cell) {
                return patches[cell] && is_speck(patches.piece(patches[cell]));
            };
            for (int cell = 0; cell < w_ * w_; ++cell) {
                if (!is_tiny(cell)) continue;
                for (const auto& [to, is_on_map] : sides(cell))
                    if (is_on_map && !patches[to]) ++votes[at(patches[cell])][kinds[at(to)]];
            }
            for (int cell = 0; cell < w_ * w_; ++cell) {
                if (!is_tiny(cell)) continue;
                const auto& of = votes[at(patches[cell])];
                auto most = kind;
                for (const auto other : {FieldMask::FOREST, FieldMask::ROCKS, FieldMask::SWAMP})
                    if (of[other] > of[most]) most = other;
                kinds[at(cell)] = most;
            }
        }
    }

    const Terrain& terrain_;
    std::span<const MapObject> objects_;
    const int w_;
    const LandBlocks lands_;
    const Patches small_;
    const Cells solid_;
    const Cells decks_;
    const Pieces islands_;        ///< land that only bridges join
    std::vector<int> landings_;   ///< the cells before the ends of bridges
    std::vector<int> came_from_;  ///< while a way is sought, by cell; otherwise -1
    Cells clear_, forest_;
    static constexpr int NOWHERE = std::numeric_limits<int>::min();
    std::vector<int> scores_;
    int land_ = 0, rock_ = 0;  ///< cells that are no water; those of them that are rock
    int cuts_ = 0;
};

}  // namespace

std::optional<FieldMask> forest::make(const Terrain& terrain, std::int64_t seed) {
    if (!terrain.is_ring()) return {};
    const ForestRules& rules = data().world.rings.field;
    const Painted painted = forest::painted(terrain, seed);
    const bool is_large = rules.on_size > 0 && terrain.size() >= rules.on_size;
    if (!rules.on && !is_large && painted.field.empty()) return {};

    std::vector<MapObject> objects = base_objs(terrain, seed, !spawn::on(terrain));
    MapObjects placed;
    for (const MapObject& object : objects) placed.put(object);
    for (MapObject& site : holy::make(terrain, seed, placed, nullptr)) objects.push_back(std::move(site));
    return grow(terrain, seed, objects, painted);
}

FieldMask forest::grow(const Terrain& terrain, std::int64_t seed, std::span<const MapObject> objects,
                       const Painted& painted) {
    FieldMask mask = Grower(terrain, seed, objects).grow(painted);
    mask.keep = keep(terrain.size());
    return mask;
}

double forest::keep(int size) {
    const ForestRules& rules = data().world.rings.field;
    constexpr int LARGE = 600;
    return size >= (rules.on_size > 0 ? rules.on_size : LARGE) ? rules.keep : 0;
}
