#include "nav/nav_grid.h"

#include <algorithm>
#include <bit>

#include "base/clock.h"
#include "nav/open_cell.h"
#include "nav/steps.h"
#include "nav/taut.h"

namespace {

constexpr int AIR_MAX = 241;    ///< cells a side up to which those who fly go around obstacles
constexpr int SPIRAL = 4;       ///< rings around a closed start in which an open cell is looked for
constexpr double NEAR_GAP = 3;  ///< obstacles so near to a closed goal may be entered after all
constexpr double PARTIAL = 6;   ///< a way that ends so near to its goal has arrived
constexpr int NEAR = 60;        ///< cells up to which the very shortest way is looked for,
constexpr int MARGIN = 24;      ///< so far around both ends
constexpr std::size_t FRESH = 500;

/// Closes or opens some cells until it goes.
class Meanwhile {
  public:
    Meanwhile(Cells& cells, const std::vector<Cell>& which, bool closed) : cells_(cells), closed_(closed) {
        for (const Cell cell : which)
            if (cells.has(cell) != closed) cells.set(cell, closed), changed_.push_back(cell);
    }
    Meanwhile(const Meanwhile&) = delete;
    Meanwhile& operator=(const Meanwhile&) = delete;
    ~Meanwhile() {
        for (const Cell cell : changed_) cells_.set(cell, !closed_);
    }

  private:
    Cells& cells_;
    bool closed_;
    std::vector<Cell> changed_;
};

}  // namespace

struct NavGrid::Layer {
    const Cells& terrain;
    const Decks& decks;
    bool has_objects = true;
    Cells closed{terrain};
    ChunkGraph graph{closed, decks};

    /// Brings an area up to date, but leaves some obstacles out.
    void mark(const Ground& ground, const Box& area, std::span<const Id> without = {}) {
        if (!has_objects) return;
        const Box box = area.within(closed.map());
        const auto for_words = [&box](auto visit) {
            for (int y = box.from.y; y <= box.to.y; ++y)
                for (int x = box.from.x; x <= box.to.x; x += 64) visit(Cell{x, y});
        };
        std::vector<std::uint64_t> before;
        for_words([&](Cell cell) { before.push_back(closed.row(cell)); });
        ground.mark(closed, terrain, box, without);
        auto was = before.begin();
        for_words([&](Cell cell) {
            for (std::uint64_t changed = *was++ ^ closed.row(cell); changed != 0; changed &= changed - 1)
                graph.changed(cell + Cell{std::countr_zero(changed), 0});
        });
    }
};

/// One search. It opens and closes cells on its way, and leaves all as it was.
class NavGrid::Finder {
  public:
    Finder(NavGrid& grid, Layer& layer, Vec2 from, Vec2 to, const WayOptions& options)
        : ground_(*grid.ground_),
          cells_(grid.cells_),
          layer_(layer),
          closed_(layer.closed),
          from_(from),
          to_(to),
          options_(options) {
        for (const Deck& deck : ground_.decks().all())
            if (is_shut(deck)) gates_.insert(gates_.end(), deck.cells.begin(), deck.cells.end());
    }
    Finder(const Finder&) = delete;
    Finder& operator=(const Finder&) = delete;
    ~Finder() {
        const std::vector<Id> entered = std::exchange(entered_, {});
        mark(entered);
    }

    Way way() {
        enter({options_.free.begin(), options_.free.end()});
        for (const Vec2 end : {from_, to_})
            if (closed_.has(Cell::at(end))) enter(ground_.ids_at(end));
        const std::optional<Cell> from = start_cell(), to = goal_cell();
        if (!from || !to) return {};
        if (const Stops stops = connect(*from, *to); !stops.empty()) return {finish(stops)};
        if (options_.exact) return {};
        if (enter(ground_.ids_near(to_, NEAR_GAP)))
            if (const Stops stops = connect(*from, *to); !stops.empty()) return {finish(stops)};
        return {finish(come_near(*from, *to)), true};
    }

  private:
    using Stop = ChunkGraph::Stop;
    using Stops = std::vector<Stop>;

    bool flies() const { return &layer_.decks != &ground_.decks(); }
    const Water* water() const { return flies() ? nullptr : &ground_.water(); }
    bool is_shut(const Deck& deck) const {
        return std::ranges::find(options_.shut, deck.id) != options_.shut.end();
    }

    /// Opens the cells of more obstacles. False when there are none.
    bool enter(std::vector<Id> ids) {
        std::erase_if(ids, [this](Id id) {
            return !ground_.find(id) || std::ranges::find(entered_, id) != entered_.end();
        });
        entered_.insert(entered_.end(), ids.begin(), ids.end());
        mark(ids);
        return !ids.empty();
    }
    void mark(const std::vector<Id>& ids) {
        for (const Id id : ids) layer_.mark(ground_, ground_.area_of(*ground_.find(id)), entered_);
    }

    bool is_open(Cell cell) const {
        const Deck* const deck = layer_.decks.across(cell);
        return deck ? !is_shut(*deck) : !closed_.has(cell);
    }

    std::optional<Cell> start_cell() const {
        const Meanwhile shut(closed_, gates_, true);
        const Cell cell = Cell::at(from_);
        if (is_open(cell)) return cell;
        return open_cell_near(closed_, water(), cell, SPIRAL, to_, [](Cell) { return true; });
    }

    std::optional<Cell> goal_cell() const {
        const Meanwhile shut(closed_, gates_, true);
        const Cell cell = Cell::at(to_);
        if (is_open(cell)) return cell;
        const auto near = open_cell_near(closed_, water(), cell, options_.near_r, from_, [this](Cell other) {
            return flies() || !ground_.forest_between(other.middle(), to_);
        });
        const bool is_point = !options_.soft && (options_.free.empty() || options_.free.back().empty());
        if (near || is_point || !ground_.in_forest(to_)) return near;
        return open_cell_near(closed_, water(), cell, options_.near_r, from_, [](Cell) { return true; });
    }

    /// The way between two cells. From the middle of a deck, and to there, one walks along it.
    Stops connect(Cell from, Cell to) {
        const Deck *const start = layer_.decks.across(from), *const goal = layer_.decks.across(to);
        if (start && start == goal) return {{from.middle()}, {to.middle(), true}};
        Stops best;
        double least = std::numeric_limits<double>::infinity();
        for (const int first : {0, 1})
            for (const int last : {0, 1}) {
                if ((first == 1 && !start) || (last == 1 && !goal)) continue;
                Stops stops = reach(start ? start->cell(first) : from, goal ? goal->cell(last) : to);
                if (stops.empty()) continue;
                if (start)
                    stops.insert(stops.begin(),
                                 {{from.middle()}, {start->ends[static_cast<std::size_t>(first)], true}});
                if (goal)
                    stops.insert(stops.end(),
                                 {{goal->ends[static_cast<std::size_t>(last)]}, {to.middle(), true}});
                double length = 0;
                for (std::size_t i = 1; i < stops.size(); ++i)
                    length += stops[i].at.distance(stops[i - 1].at);
                if (length < least) least = length, best = std::move(stops);
            }
        return best;
    }

    Stops reach(Cell from, Cell to) {
        Stops stops;
        for (const Cell cell : near_way(from, to)) stops.push_back({cell.middle()});
        if (!stops.empty()) return stops;
        const Bearings bearings(layer_.decks, to, options_.shut);
        return layer_.graph.way(from, to, bearings);
    }

    /// The very shortest way between two cells near each other, unless a longer detour might be shorter.
    std::vector<Cell> near_way(Cell from, Cell to) {
        const Box box = Box::around(from, to);
        if (std::max(box.width(), box.height()) > NEAR ||
            layer_.decks.land_of(from) != layer_.decks.land_of(to))
            return {};
        const Meanwhile shut(closed_, gates_, true);
        // Whoever leaves the margin walks at least so far.
        const double most = Vec2{from.middle().distance(to.middle()), 2.0 * MARGIN}.length();
        return cells_.way(closed_, box.grown(MARGIN).within(closed_.map()), from, to,
                          math::to_int(most * steps::STRAIGHT));
    }

    /// The way to the cell beside a closed-in goal that is nearest to it.
    Stops come_near(Cell from, Cell to) {
        std::vector<Cell> cells;
        const int reach_cells = math::to_int(PARTIAL);
        for (int y = -reach_cells; y <= reach_cells; ++y)
            for (int x = -reach_cells; x <= reach_cells; ++x)
                if (const Cell cell = Cell::at(to_) + Cell{x, y};
                    !closed_.has(cell) && cell.middle().distance(to_) <= PARTIAL)
                    cells.push_back(cell);
        std::ranges::stable_sort(cells, {}, [to](Cell cell) { return steps::between(cell, to); });
        std::vector<Cell> failed{to};
        for (const Cell cell : cells) {
            if (water() && water()->crosses(cell.middle(), to_)) continue;
            const auto joins = [&](Cell other) {
                return !cells_
                            .way(closed_, Box::around(other, cell).grown(6).within(closed_.map()), cell,
                                 other)
                            .empty();
            };
            if (std::ranges::any_of(failed, joins)) continue;
            if (Stops stops = connect(from, cell); !stops.empty()) return stops;
            failed.push_back(cell);
        }
        return {};
    }

    /// Makes of the stops what an army walks, with the exact places at both ends.
    std::vector<Vec2> finish(Stops stops) {
        if (stops.empty()) return {};
        if (stops.size() == 1) stops.push_back(stops.front());
        std::vector<Cell> passages;
        if (!is_in(from_, stops.front())) {
            add_passage(passages, from_, stops.front().at);
            stops.insert(stops.begin(), {from_});
        }
        if (!is_in(to_, stops.back())) {
            add_passage(passages, to_, stops.back().at);
            stops.push_back({to_});
        }
        stops.front().at = from_, stops.back().at = to_;

        const Meanwhile shut(closed_, gates_, true), open(closed_, passages, false);
        std::vector<Vec2> way, leg;
        for (const Stop& stop : stops) {
            if (stop.by_deck) pull(std::exchange(leg, {}), way);
            if (!leg.empty()) fill(leg, stop.at);
            leg.push_back(stop.at);
        }
        pull(std::move(leg), way);
        return way;
    }
    static bool is_in(Vec2 place, const Stop& stop) { return Cell::at(place) == Cell::at(stop.at); }
    /// Opens the straight way between an end in a closed cell and the open one nearby. Whoever stands at the
    /// edge of an obstacle may also take its outermost cells beside him.
    void add_passage(std::vector<Cell>& cells, Vec2 end, Vec2 out) const {
        const Box box = Box::around(Cell::at(end), Cell::at(out)).grown(1);
        const Box beside = Box{Cell::at(end), Cell::at(end)}.grown(1);
        const auto is_outermost = [this](Cell cell) {
            return !layer_.terrain.has(cell) &&
                   !(closed_.has(cell + Cell{1, 0}) && closed_.has(cell - Cell{1, 0}) &&
                     closed_.has(cell + Cell{0, 1}) && closed_.has(cell - Cell{0, 1}));
        };
        for (int y = box.from.y; y <= box.to.y; ++y)
            for (int x = box.from.x; x <= box.to.x; ++x)
                if (const Cell cell{x, y};
                    touches(cell, end, out) || (beside.holds(cell) && is_outermost(cell)))
                    cells.push_back(cell);
    }

    /// Goes around what lies between two stops.
    void fill(std::vector<Vec2>& leg, Vec2 next) {
        if (closed_.clear(leg.back(), next)) return;
        const Cell from = Cell::at(leg.back()), to = Cell::at(next);
        const Box box = Box::around(from, to).grown(ChunkGraph::SIDE).within(closed_.map());
        for (const Cell cell : cells_.way(closed_, box, from, to)) leg.push_back(cell.middle());
    }
    void pull(std::vector<Vec2> leg, std::vector<Vec2>& way) {
        pull_taut(closed_, leg);
        way.insert(way.end(), leg.begin(), leg.end());
    }
    const Ground& ground_;
    CellSearch& cells_;
    Layer& layer_;
    Cells& closed_;
    const Vec2 from_, to_;
    const WayOptions& options_;
    std::vector<Cell> gates_;  ///< of shut ones
    std::vector<Id> entered_;
};

/// Small maps have another one for those who fly: water, rock and forest don't stop them.
struct NavGrid::Sky {
    explicit Sky(int size) : open(size + 1), decks(Terrain(size, {}, {}), open) {}

    Cells open;
    Decks decks;
    Layer layer{open, decks};
};

NavGrid::NavGrid(const Kingdom& kingdom) : kingdom_(kingdom) { begin(); }
NavGrid::~NavGrid() = default;

void NavGrid::begin() {
    sky_.reset(), bare_.reset(), walking_.reset();
    forest_version_ = kingdom_.forest_version();
    ground_ = std::make_unique<Ground>(kingdom_);
    walking_.reset(new Layer{ground_->terrain(), ground_->decks()});
    bare_.reset(new Layer{ground_->terrain(), ground_->decks(), false});
    if (ground_->side() <= AIR_MAX) sky_ = std::make_unique<Sky>(kingdom_.size());
    is_new_ = true;
}

void NavGrid::follow(std::int64_t now, std::optional<Vec2> home) {
    const double start = clocks::steady();
    if (kingdom_.forest_version() != forest_version_) begin();
    const Ground::News news = ground_->follow(now, home);
    if (news.changed.empty()) return;
    for (Layer* const layer : {walking_.get(), sky_ ? &sky_->layer : nullptr})
        if (layer)
            for (const Box& area : news.changed) layer->mark(*ground_, area);
    // Marches have already gone around what stood there before.
    if (!std::exchange(is_new_, false))
        fresh_.insert(fresh_.end(), news.obstacles.begin(), news.obstacles.end());
    if (fresh_.size() > FRESH) fresh_.erase(fresh_.begin(), fresh_.end() - FRESH);

    const double spent = (clocks::steady() - start) * 1e6;
    stat.on_bridge += news.cut_off;
    ++stat.tick_syncs, stat.tick_sync_us += spent, stat.tick_us += spent;
}

NavGrid::Way NavGrid::find(Vec2 from, Vec2 to, const WayOptions& options) {
    const double start = clocks::steady();
    const double end = ground_->side() - 1;
    const auto clamped = [end](Vec2 p) { return Vec2{math::clamp(p.x, 0, end), math::clamp(p.y, 0, end)}; };
    from = clamped(from), to = clamped(to);
    Way way;
    if (options.flies && !sky_) {
        way.points = {from, to};
    } else {
        Layer& layer = options.flies ? sky_->layer : options.all ? *bare_ : *walking_;
        way = Finder(*this, layer, from, to, options).way();
    }
    const double spent = (clocks::steady() - start) * 1e6;
    ++stat.n, stat.us += spent, stat.tick_us += spent;
    stat.max_us = std::max(stat.max_us, spent);
    if (way.points.empty() && !options.exact) ++stat.fail;
    return way;
}

void NavGrid::pull(std::vector<Vec2>& way) const {
    constexpr double STEP = 0.3;
    const Cells& closed = walking_->closed;
    pull_taut(closed, way);
    if (way.size() < 3 || way.end()[-2].distance(way.back()) > STEP) return;
    // The last step is none. Without it the leg before may not touch more than it did.
    if (closed.clear(way.end()[-3], way.back()) || !closed.clear(way.end()[-3], way.end()[-2]))
        way.erase(way.end() - 2);
}

bool NavGrid::prep(double budget_ms) {
    const double end = clocks::steady() + budget_ms / 1000;
    do {
        if (!walking_->graph.prepare()) return false;
    } while (clocks::steady() < end);
    return true;
}
