#include "kingdom/forest_ways.h"

#include <algorithm>

#include "content/data.h"
#include "content/world.h"

using grid::at;

namespace {

const ForestRules& forest_rules() { return data().world.rings.field; }

ForestWays::Cells decks_of(const Terrain& terrain, int w) {
    ForestWays::Cells decks(at(w) * at(w));
    for (const WaterLine& line : terrain.lines())
        for (const Bridge& bridge : line.bridges) water::deck(decks, w, w, bridge, 1);
    return decks;
}

Pieces islands_of(const Terrain& terrain, int w, const ForestWays::Cells& decks) {
    const auto solid = water::water_mask(terrain.lines(), w, w).solid;
    return {w, [&](int cell) { return !solid[at(cell)] && !decks[at(cell)]; }};
}

}  // namespace

ForestWays::ForestWays(const Terrain& terrain, Cells& forest)
    : w_(terrain.size() + 1),
      forest_(forest),
      decks_(decks_of(terrain, w_)),
      islands_(islands_of(terrain, w_, decks_)),
      came_from_(forest.size(), -1) {
    const auto land = [this](Vec2 end, Vec2 way) {
        for (double ahead = 1.5; ahead < forest_rules().gate_r; ahead += 0.5) {
            const Vec2 p = (end + way * ahead).rounded();
            if (p.x < 0 || p.y < 0 || p.x >= w_ || p.y >= w_) return;
            const int cell = math::to_int(p.y) * w_ + math::to_int(p.x);
            if (islands_[cell]) return landings_.push_back(cell);
        }
    };
    for (const WaterLine& line : terrain.lines())
        for (const Bridge& bridge : line.bridges) {
            const Vec2 along = (bridge.b - bridge.a).normalised();
            land(bridge.a, -along), land(bridge.b, along);
        }
}

ForestWays::OpenLand ForestWays::open_land() const {
    OpenLand land{{w_, [this](int cell) { return islands_[cell] && !forest_[at(cell)]; }}, {}};
    land.main.resize(at(islands_.count()) + 1);
    // Some cells where a ridge meets a river are an island of their own, to which no bridge leads.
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

void ForestWays::open(std::vector<int> cells) {
    std::erase_if(cells, [this](int cell) { return !islands_[cell] || forest_[at(cell)]; });
    cells.insert(cells.begin(), landings_.begin(), landings_.end());
    while (true) {
        const OpenLand land = open_land();
        std::vector<int> opened;
        for (const int cell : cells) {
            const int piece = land.pieces[cell], main = main_near(land, cell);
            if (!main || piece == main) continue;
            if (piece && std::find(opened.begin(), opened.end(), piece) != opened.end()) continue;
            opened.push_back(piece);
            cut_way(cell, land);
        }
        if (opened.empty()) return;
    }
}

void ForestWays::open_clearings() {
    const OpenLand land = open_land();
    const auto is_cut_off = [&](int place) {
        return place && place != main_near(land, land.pieces.piece(place).first);
    };
    const auto is_small = [&](int place) {
        return land.pieces.piece(place).size < forest_rules().pocket_min;
    };
    for (int cell = 0; cell < w_ * w_; ++cell)
        if (const int place = land.pieces[cell]; is_small(place) && is_cut_off(place)) forest_[at(cell)] = 1;
    for (int place = 1; place <= land.pieces.count(); ++place)
        if (!is_small(place) && is_cut_off(place)) cut_way(land.pieces.piece(place).first, land);
}

/// Cuts a way from a cell to the main land of its island.
void ForestWays::cut_way(int cell, const OpenLand& land) {
    const int own = land.pieces[cell];
    const double r = forest_rules().cut_r;
    for (const int on_way : find_way(cell, land)) {
        if (own && land.pieces[on_way] == own) continue;
        grid::around(w_, {1.0 * (on_way % w_), 1.0 * (on_way / w_)}, r, [&](int near, double away) {
            if (away <= r * r) forest_[at(near)] = 0;
        });
    }
    ++cuts_;
}

/// The shortest way, through forest or not. It begins at its end.
std::vector<int> ForestWays::find_way(int start, const OpenLand& land) {
    const int main = main_near(land, start);
    std::vector<int> seen{start}, way;
    came_from_[at(start)] = start;
    for (std::size_t i = 0; i < seen.size() && way.empty(); ++i)
        grid::beside(w_, seen[i], [&](int to) {
            if (!way.empty() || !islands_[to] || came_from_[at(to)] >= 0) return;
            came_from_[at(to)] = seen[i];
            seen.push_back(to);
            if (main && land.pieces[to] == main) way.push_back(to);
        });
    while (!way.empty() && way.back() != start) way.push_back(came_from_[at(way.back())]);
    for (const int cell : seen) came_from_[at(cell)] = -1;
    return way;
}

ForestWays::Cells ForestWays::reach() const {
    const OpenLand land = open_land();
    Cells reach = decks_;
    for (int cell = 0; cell < w_ * w_; ++cell)
        if (const int place = land.pieces[cell]; place && place == main_near(land, cell)) reach[at(cell)] = 1;
    return reach;
}
