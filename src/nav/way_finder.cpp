#include "nav/way_finder.h"

#include <algorithm>

#include "base/profile.h"
#include "nav/open_cell.h"
#include "nav/steps.h"
#include "nav/taut.h"

namespace {

constexpr int SPIRAL = 4;       ///< rings around a closed start in which an open cell is looked for
constexpr double NEAR_GAP = 3;  ///< obstacles so near to a closed-in goal may be entered after all
constexpr double PARTIAL = 6;   ///< a way that ends so near to its goal has arrived
constexpr int NEAR = 100;       ///< cells up to which the very shortest way is looked for,
constexpr int MARGIN = 40;      ///< so far around both ends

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

WayFinder::WayFinder(const Ground& ground, NavLayer& layer, CellSearch& cells, Vec2 from, Vec2 to,
                     const WayOptions& options)
    : ground_(ground),
      layer_(layer),
      closed_(layer.closed),
      cells_(cells),
      from_(from),
      to_(to),
      options_(options) {
    for (const Deck& deck : ground.decks().all())
        if (is_shut(deck)) gates_.insert(gates_.end(), deck.cells.begin(), deck.cells.end());
}

WayFinder::~WayFinder() {
    const std::vector<Id> entered = std::exchange(entered_, {});
    mark(entered);
}

FoundWay WayFinder::way() {
    enter({options_.free.begin(), options_.free.end()});
    for (const Vec2 end : {from_, to_})
        if (closed_.has(Cell::at(end))) enter(ground_.ids_over(end));
    const std::optional<Cell> from = start_cell(), to = goal_cell();
    if (!from || !to) return {};
    if (const Stops stops = connect(*from, *to); !stops.empty()) return {finish(stops)};
    if (options_.exact) return {};
    if (enter(ground_.ids_near(to_, NEAR_GAP)))
        if (const Stops stops = connect(*from, *to); !stops.empty()) return {finish(stops)};
    const Stops stops = come_near(*to, *from);
    return stops.empty() ? FoundWay() : FoundWay{finish(stops), true};
}

bool WayFinder::is_shut(const Deck& deck) const { return std::ranges::count(options_.shut, deck.id) > 0; }

bool WayFinder::enter(std::vector<Id> ids) {
    std::erase_if(ids, [this](Id id) { return !ground_.find(id) || std::ranges::count(entered_, id) > 0; });
    entered_.insert(entered_.end(), ids.begin(), ids.end());
    mark(ids);
    return !ids.empty();
}

void WayFinder::mark(const std::vector<Id>& ids) {
    for (const Id id : ids) layer_.mark(ground_, ground_.area_of(*ground_.find(id)), entered_);
}

const Deck* WayFinder::deck_under(Vec2 place, Cell found) const {
    const Deck* const deck = found == Cell::at(place) ? layer_.decks.under(place) : nullptr;
    return deck && !is_shut(*deck) ? deck : nullptr;
}

bool WayFinder::is_open(Vec2 place) const {
    const Cell cell = Cell::at(place);
    return !closed_.has(cell) || deck_under(place, cell);
}

std::optional<Cell> WayFinder::start_cell() const {
    const Meanwhile shut(closed_, gates_, true);
    const Cell cell = Cell::at(from_);
    if (is_open(from_)) return cell;
    return open_cell_near(closed_, water(), cell, SPIRAL, to_, [](Cell) { return true; });
}

std::optional<Cell> WayFinder::goal_cell() const {
    const Meanwhile shut(closed_, gates_, true);
    const Cell cell = Cell::at(to_);
    if (is_open(to_)) return cell;
    const auto near = open_cell_near(closed_, water(), cell, options_.near_r, from_, [this](Cell other) {
        return flies() || !ground_.forest_between(other.middle(), to_);
    });
    const bool is_point = !options_.soft && (options_.free.empty() || options_.free.back().empty());
    if (near || is_point || !ground_.in_forest(to_)) return near;
    return open_cell_near(closed_, water(), cell, options_.near_r, from_, [](Cell) { return true; });
}

WayEnd WayFinder::end_at(Vec2 place, Cell found) const {
    WayEnd end{place, found, deck_under(place, found)};
    // Whoever stands right before the water walks there as on any land.
    for (const int side : {0, 1})
        if (end.deck && (closed_.has(found) || water()->crosses(place, end.deck->at(side))))
            end.sides.push_back(side);
    return end;
}

WayFinder::Stops WayFinder::connect(Cell from, Cell to) {
    const WayEnd first = end_at(from_, from), last = end_at(to_, to);
    if (first.deck && first.deck == last.deck) return {{from_}, {to_, true}};
    Stops stops = near_way(first, last);
    if (!stops.empty()) return stops;
    const double start = clocks::steady();
    stops = layer_.graph.way(first, last, Bearings(layer_.decks, last, options_.shut));
    profile::add("nav.graph", start);
    return stops;
}

WayFinder::Stops WayFinder::near_way(const WayEnd& from, const WayEnd& to) {
    const CellBox box = CellBox::around(from.cell, to.cell);
    if (!looks_everywhere && std::max(box.width(), box.height()) > NEAR) return {};
    // Whoever leaves the margin walks at least so far.
    const Vec2 least{from.cell.middle().distance(to.cell.middle()), 2.0 * MARGIN};
    const int most = looks_everywhere ? CellSearch::ANY : math::to_int(least.length() * steps::STRAIGHT);

    std::vector<CellSearch::Jump> jumps;
    const auto add = [&](Vec2 a, Vec2 b) {
        const CellSearch::Jump jump{a, b};
        if (steps::between(from.cell, jump.from) + jump.cost + steps::between(jump.to, to.cell) <= most)
            jumps.push_back(jump);
    };
    // Whoever stands on a deck can share his cell with an end of it. He doesn't go back there first.
    for (const int side : from.sides) add(from.at, from.deck->at(side));
    for (const int side : to.sides) add(to.deck->at(side), to.at);
    for (const Deck& deck : layer_.decks.all())
        if (!is_shut(deck)) add(deck.ends[0], deck.ends[1]), add(deck.ends[1], deck.ends[0]);
    if (jumps.empty() && layer_.decks.land_of(from.cell) != layer_.decks.land_of(to.cell)) return {};

    const Meanwhile shut(closed_, gates_, true);
    const CellBox area = looks_everywhere ? closed_.map() : box.grown(MARGIN).within(closed_.map());
    Stops stops;
    for (const Cell cell : cells_.way(closed_, area, from.cell, to.cell, most, jumps)) {
        const auto jump = std::ranges::find_if(jumps, [&](const CellSearch::Jump& each) {
            return !stops.empty() && each.from == Cell::at(stops.back().at) && each.to == cell;
        });
        if (jump != jumps.end()) {
            if (jump->a != from.at) stops.push_back({jump->a});
            stops.push_back({jump->b, true});
            if (jump->b == to.at) break;
        }
        stops.push_back({cell.middle()});
    }
    return stops;
}

WayFinder::Stops WayFinder::come_near(Cell goal, Cell from) {
    constexpr int REACH = math::to_int(PARTIAL);
    const CellBox around = CellBox{goal, goal}.grown(REACH).within(closed_.map());
    std::vector<Cell> cells;
    for (int y = around.from.y; y <= around.to.y; ++y)
        for (int x = around.from.x; x <= around.to.x; ++x)
            if (const Cell cell{x, y}; !closed_.has(cell) && cell.middle().distance(to_) <= PARTIAL)
                cells.push_back(cell);
    std::ranges::stable_sort(cells, {}, [goal](Cell cell) { return steps::between(cell, goal); });

    // One try for each space that is closed off from the others.
    std::vector<Cell> tried{goal};
    for (const Cell cell : cells) {
        if (water() && water()->crosses(cell.middle(), to_)) continue;
        const auto joins = [&](Cell other) { return !cells_.way(closed_, around, cell, other).empty(); };
        if (std::ranges::any_of(tried, joins)) continue;
        if (Stops stops = connect(from, cell); !stops.empty()) return stops;
        tried.push_back(cell);
    }
    return {};
}

std::vector<Vec2> WayFinder::finish(Stops stops) {
    const auto is_in = [](Vec2 place, const Stop& stop) { return Cell::at(place) == Cell::at(stop.at); };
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
    const auto end_leg = [&] {
        const double start = clocks::steady();
        pull_taut(closed_, leg);
        profile::add("nav.taut", start);
        way.insert(way.end(), leg.begin(), leg.end());
        leg.clear();
    };
    for (const Stop& stop : stops) {
        if (stop.by_deck) end_leg();
        if (!leg.empty()) fill(leg, stop.at);
        leg.push_back(stop.at);
    }
    end_leg();
    // Who starts or ends right at a deck needs no point there.
    const auto is_same = [](Vec2 a, Vec2 b) { return a.distance(b) < 1e-6; };
    way.erase(std::unique(way.begin(), way.end(), is_same), way.end());
    if (way.size() == 1) way.push_back(to_);
    way.back() = to_;
    return way;
}

/// Opens the straight way between an end in a closed cell and the open one nearby. Whoever stands at the edge
/// of an obstacle may also take its outermost cells beside him.
void WayFinder::add_passage(std::vector<Cell>& cells, Vec2 end, Vec2 out) const {
    const CellBox beside = CellBox{Cell::at(end), Cell::at(end)}.grown(1);
    const auto is_outermost = [this](Cell cell) {
        return !layer_.terrain.has(cell) &&
               !(closed_.has(cell + Cell{1, 0}) && closed_.has(cell - Cell{1, 0}) &&
                 closed_.has(cell + Cell{0, 1}) && closed_.has(cell - Cell{0, 1}));
    };
    const CellBox box = CellBox::around(Cell::at(end), Cell::at(out)).grown(1);
    for (int y = box.from.y; y <= box.to.y; ++y)
        for (int x = box.from.x; x <= box.to.x; ++x)
            if (const Cell cell{x, y}; touches(cell, end, out) || (beside.holds(cell) && is_outermost(cell)))
                cells.push_back(cell);
}

/// Goes around what lies between two stops.
void WayFinder::fill(std::vector<Vec2>& leg, Vec2 next) {
    if (closed_.clear(leg.back(), next)) return;
    const Cell from = Cell::at(leg.back()), to = Cell::at(next);
    const CellBox box = CellBox::around(from, to).grown(ChunkGraph::SIDE).within(closed_.map());
    for (const Cell cell : cells_.way(closed_, box, from, to)) leg.push_back(cell.middle());
}
