/*
 * Finds ways over a graph of doors and deck ends instead of single cells. A changed cell merely
 * clears flags; the next call that needs such a chunk finds its doors again and measures the costs
 * between them, be it in advance or amid a search. Ids number the doors first, then the deck ends,
 * then a start and a goal, and they index one list of visits that successive searches share, so
 * two can't run at once. A query first rules out goals in small closed spaces, then searches from
 * node to node and traces the steps back.
 */
#include "nav/chunk_graph.h"

#include <algorithm>
#include <functional>

#include "nav/block.h"
#include "nav/steps.h"

// Keeps references to both arguments, so they must outlive the graph. The chunk count is rounded
// up: a side of 100 cells gives 115 / 16 = 7 chunks in a row, the last one partly off the map.
ChunkGraph::ChunkGraph(const Cells& closed, const Decks& decks)
    : closed_(closed),
      decks_(decks),
      across_((closed.side() + SIDE - 1) / SIDE),
      chunks_(static_cast<std::size_t>(across_ * across_)) {
    // Every chunk has 2 * 8 door ids reserved, used or not. With 4 chunks the doors take 0 to 63
    // and the deck ends start at 64.
    std::uint32_t id = first_end();
    for (const Deck& deck : decks.all())
        for (const int end : {0, 1}) {
            const Cell cell = deck.cell(end);
            ends_.push_back({id++, cell, 0, static_cast<std::uint16_t>(decks.land_of(cell))});
        }
    visits_.resize(id + 2);  // the start and the goal of a search come last
}

void ChunkGraph::changed(Cell cell) {
    if (!closed_.map().holds(cell)) return;
    const auto forget = [this](Cell near) {
        // The old nodes stay in place, because chunk() still has to subtract their number from the
        // total.
        if (closed_.map().holds(near)) chunks_[static_cast<std::size_t>(number_of(near))].known = false;
    };
    // At a border the doors of both chunks change.
    for (const Cell near : {Cell{0, 0}, Cell{1, 0}, Cell{-1, 0}, Cell{0, 1}, Cell{0, -1}})
        forget(cell + near);
    // All chunks before prepared_ are known. The one above is the lowest number that can have been
    // forgotten, so going back to it keeps that true; in the top row this stops at 0.
    prepared_ = std::min(prepared_, std::max(0, number_of(cell) - across_));
}

void ChunkGraph::changed_all() {
    for (Chunk& chunk : chunks_) chunk.known = false;
    prepared_ = 0;
}

// Does the work of at most one chunk per call, so that callers can spread it out. The call that
// handles the last chunk still returns true.
bool ChunkGraph::prepare() {
    const int count = static_cast<int>(chunks_.size());
    while (prepared_ < count && chunks_[static_cast<std::size_t>(prepared_)].known) ++prepared_;
    if (prepared_ == count) return false;
    chunk(prepared_++);
    return true;
}

const ChunkGraph::Chunk& ChunkGraph::chunk(int number) {
    Chunk& chunk = chunks_[static_cast<std::size_t>(number)];
    if (chunk.known) return chunk;
    chunk.known = true;
    // nodes_ counts what the chunk held before, so that goes out before find_nodes() overwrites
    // the list.
    nodes_ -= chunk.nodes.size();
    find_nodes(number, chunk.nodes);
    nodes_ += chunk.nodes.size();
    const std::size_t count = chunk.nodes.size();
    // The diagonal of this table stays at NO_WAY, so a node never leads to itself.
    chunk.costs.assign(count * count, NO_WAY);
    for (std::size_t i = 0; i < count; ++i) {
        const Node& node = chunk.nodes[i];
        // Costs are the same both ways, so only later nodes are measured and each result is stored
        // twice. costs[0] belongs to node i + 1. It already holds the half step at the far node;
        // the one at this node is added below.
        const auto costs = costs_from(node.cell, number, std::span(chunk.nodes).subspan(i + 1));
        for (std::size_t j = i + 1; j < count; ++j)
            if (const int cost = costs[j - i - 1]; cost != NO_WAY)
                chunk.costs[i * count + j] = chunk.costs[j * count + i] =
                    static_cast<std::uint16_t>(cost + node.step);
    }
    return chunk;
}

void ChunkGraph::find_nodes(int number, std::vector<Node>& nodes) const {
    nodes.clear();
    const Cell corner = corner_of(number);
    const auto add = [&](std::uint32_t id, Cell cell, int step) {
        nodes.push_back(
            {id, cell, static_cast<std::uint16_t>(step), static_cast<std::uint16_t>(decks_.land_of(cell))});
    };
    // The doors of a border belong to the chunk left of it or above it.
    const auto add_border = [&](int owner, int border, Cell first, Cell along, Cell out) {
        // Border 0 is the owner's right one, border 1 its lower one: the lower border of chunk 3
        // starts at (2 * 3 + 1) * 8 = 56. Closed cells part the stretches, so 16 cells hold at
        // most 8 and the ids never run into the next border.
        std::uint32_t id = static_cast<std::uint32_t>((2 * owner + border) * MOST_DOORS);
        int open = 0;
        // Goes one past the last cell, so that a stretch reaching the corner is ended too.
        for (int i = 0; i <= SIDE; ++i) {
            const Cell cell = first + Cell{along.x * i, along.y * i};
            if (i < SIDE && !closed_.has(cell) && !closed_.has(cell + out)) {
                ++open;
            } else if (open > 0) {
                // A stretch over cells 6 to 9 ends at i = 10 with open = 4, which gives 10 - 2 =
                // 8. Both chunks scan a border in the same order and so agree on the id and the
                // place of each door.
                const int middle = i - (open + 1) / 2;
                add(id++, first + Cell{along.x * middle, along.y * middle}, steps::STRAIGHT / 2);
                open = 0;
            }
        }
    };
    constexpr Cell RIGHT{1, 0}, DOWN{0, 1};
    constexpr int LAST = SIDE - 1;
    add_border(number, 0, corner + Cell{LAST, 0}, DOWN, RIGHT);
    add_border(number, 1, corner + Cell{0, LAST}, RIGHT, DOWN);
    // The same scan from the other side: the owner's number keeps the ids equal, while the cells
    // are those of this chunk.
    if (corner.x > 0) add_border(number - 1, 0, corner, DOWN, Cell{} - RIGHT);
    if (corner.y > 0) add_border(number - across_, 1, corner, RIGHT, Cell{} - DOWN);

    for (const Node& end : ends_)
        if (number_of(end.cell) == number && !closed_.has(end.cell)) nodes.push_back(end);
}

// The result includes the step of the node reached, and is NO_WAY where the wave doesn't come.
// From a closed cell it comes nowhere, as the first wave is already empty.
std::vector<std::uint16_t> ChunkGraph::costs_from(Cell from, int number, std::span<const Node> nodes) const {
    const Cell corner = corner_of(number);
    // Shifted down, the open cells mark those whose upper neighbour is open; shifted up, those
    // whose lower neighbour is.
    const Block open = ~Block(closed_, corner), open_above = open.down(), open_below = open.up();
    Block seen, targets;
    for (const Node& node : nodes) targets.add(node.cell - corner);

    // A wave runs over the chunk. What it reaches at one time follows from where it was a straight and a
    // diagonal step earlier.
    constexpr int UNIT = 2, STRAIGHT = steps::STRAIGHT / UNIT, DIAGONAL = steps::DIAGONAL / UNIT, KEPT = 8;
    // A ring of the latest waves, indexed by time modulo 8. It must hold more than DIAGONAL of
    // them, or the wave needed for a diagonal step would be overwritten. Slots not yet written are
    // empty, so early times may look back past the start.
    std::array<Block, KEPT> waves;
    waves[0].add(from - corner);
    std::vector<std::uint16_t> costs(nodes.size(), NO_WAY);
    // Once nothing new was reached for longer than a diagonal step takes, no wave is left that
    // could go on.
    for (int time = 0, last = 0; time - last <= DIAGONAL && !targets.empty(); ++time) {
        Block& wave = waves[static_cast<std::size_t>(time % KEPT)];
        if (time > 0) {
            const Block& straight = waves[static_cast<std::size_t>((time + KEPT - STRAIGHT) % KEPT)];
            const Block& diagonal = waves[static_cast<std::size_t>((time + KEPT - DIAGONAL) % KEPT)];
            // A diagonal step needs both cells beside it.
            wave = straight.aside() | straight.up() | straight.down() |
                   ((diagonal.down() & open).aside() & open_above) |
                   ((diagonal.up() & open).aside() & open_below);
        }
        // Time only grows, so the first wave to reach a cell has its lowest cost and later ones
        // may drop it.
        wave = wave & open & ~seen;
        if (wave.empty()) continue;
        last = time;
        seen = seen | wave;
        if ((wave & targets).empty()) continue;
        // Several nodes can share a cell, as at a corner, so all of them are checked before the
        // cell leaves the targets.
        for (std::size_t i = 0; i < nodes.size(); ++i)
            if (wave.has(nodes[i].cell - corner))
                costs[i] = static_cast<std::uint16_t>(time * UNIT + nodes[i].step);
        targets = targets & ~wave;
    }
    return costs;
}

/// One search from node to node, the most promising first.
class ChunkGraph::Search {
  public:
    // The members build on each other in the order of their declaration: ids, then the goal's
    // chunk, then the costs from the goal to that chunk's nodes, which serve backwards as costs to
    // the goal.
    Search(ChunkGraph& graph, const WayEnd& first, const WayEnd& last, const Bearings& bearings)
        : graph_(graph),
          bearings_(bearings),
          first_(first),
          last_(last),
          from_{graph.first_end() + static_cast<std::uint32_t>(graph.ends_.size()), first.cell},
          to_{from_.id + 1, last.cell},
          last_chunk_(graph.number_of(to_.cell)),
          last_costs_(graph.costs_from(to_.cell, last_chunk_, graph.chunk(last_chunk_).nodes)) {
        // A new number makes all visits of earlier searches stale without clearing them.
        ++graph_.search_;
    }

    std::vector<Stop> way() {
        const int first_chunk = graph_.number_of(from_.cell);
        const std::vector<Node>& nodes = graph_.chunk(first_chunk).nodes;
        const auto costs = graph_.costs_from(from_.cell, first_chunk, nodes);
        for (std::size_t i = 0; i < nodes.size(); ++i) reach(nodes[i], 0, costs[i], from_.id, first_chunk);
        if (first_chunk == last_chunk_)
            reach(to_, 0, graph_.costs_from(from_.cell, first_chunk, std::span(&to_, 1))[0], from_.id,
                  first_chunk);
        // A start on a deck can also walk along it to the ends listed in its sides.
        for (const int side : first_.sides)
            reach(graph_.end_of(*first_.deck, side), 0, steps::along(first_.at, first_.deck->at(side)),
                  from_.id, BY_DECK);

        while (!queue_.empty()) {
            std::pop_heap(queue_.begin(), queue_.end(), std::greater());
            const auto id = static_cast<std::uint32_t>(queue_.back());
            queue_.pop_back();
            Visit& visit = graph_.visits_[id];
            // A node is queued again whenever a cheaper way to it turns up; its older entries are
            // skipped here.
            if (visit.settled) continue;
            visit.settled = true;
            // The goal counts when it is taken from the queue, not when first reached, since a
            // cheaper way to it may still be waiting.
            if (id == to_.id) return trace();
            go_on(id, visit);
        }
        return {};
    }

  private:
    void go_on(std::uint32_t id, const Visit& visit) {
        // A door leads into the chunk that the search did not come through. The end of a deck just
        // crossed leads into its own chunk, and one reached on land leads over the deck.
        if (id < graph_.first_end()) {
            pass(id, visit.cost, graph_.beyond(id, visit.chunk));
        } else if (visit.chunk == BY_DECK) {
            pass(id, visit.cost, graph_.number_of(graph_.end_of(id).cell));
        } else if (const Deck& deck = graph_.deck_of(id); bearings_.is_open(deck)) {
            // The ends of a deck have neighbouring ids and first_end() is even, so flipping the
            // lowest bit gives the other end.
            reach(graph_.end_of(id ^ 1), visit.cost, steps::along(deck.ends[0], deck.ends[1]), id, BY_DECK);
            if (const int side = static_cast<int>((id - graph_.first_end()) % 2); last_.is_along(deck, side))
                reach(to_, visit.cost, steps::along(deck.at(side), last_.at), id, BY_DECK);
        }
    }

    /// Through a chunk to all its other doors. Nobody goes on from the end of a deck on which something
    /// stands.
    void pass(std::uint32_t id, int cost, int number) {
        const Chunk& chunk = graph_.chunk(number);
        const auto node = std::ranges::find(chunk.nodes, id, &Node::id);
        if (node == chunk.nodes.end()) return;
        const auto place = static_cast<std::size_t>(node - chunk.nodes.begin());
        // The row of this node in the chunk's table of costs.
        const std::uint16_t* const costs = &chunk.costs[place * chunk.nodes.size()];
        for (std::size_t i = 0; i < chunk.nodes.size(); ++i)
            reach(chunk.nodes[i], cost, costs[i], id, number);
        if (number == last_chunk_) reach(to_, cost, last_costs_[place], id, number);
    }

    void reach(const Node& node, int cost, int more, std::uint32_t from, int chunk) {
        if (more == NO_WAY) return;
        cost += more;
        Visit& visit = graph_.visits_[node.id];
        if (visit.search != graph_.search_) {
            // Objects stand everywhere, so the rest will take longer than the bearings say. Who counts with
            // that looks at half as many nodes, and his ways are hardly longer.
            const int rest = node.id == to_.id ? 0 : bearings_.rest(node.cell, node.land);
            // An estimate of 200 becomes 220. Where the bearings know no way to the goal, the node
            // is settled from the start and never queued.
            visit = {graph_.search_, 0, Bearings::NO_WAY, rest + rest / 10, 0, rest == Bearings::NO_WAY};
        }
        if (visit.settled || cost >= visit.cost) return;
        visit.cost = cost, visit.from = from, visit.chunk = static_cast<std::int16_t>(chunk);
        // The estimate fills the upper half, so it decides the order; among equals the lower id
        // comes first.
        queue_.push_back(static_cast<std::uint64_t>(cost + visit.rest) << 32 | node.id);
        std::push_heap(queue_.begin(), queue_.end(), std::greater());
    }

    std::vector<Stop> trace() const {
        std::vector<Stop> way{{to_.cell.middle(), graph_.visits_[to_.id].chunk == BY_DECK}};
        for (std::uint32_t id = to_.id;;) {
            const Visit& visit = graph_.visits_[id];
            id = visit.from;
            if (id == from_.id) break;
            const Visit& before = graph_.visits_[id];
            if (id >= graph_.first_end()) {
                const std::uint32_t end = id - graph_.first_end();
                way.push_back({graph_.deck_of(id).ends[end % 2], before.chunk == BY_DECK});
            } else {
                // A door gives two stops, one on each side. The list is built backwards, so the
                // cell in the chunk entered comes before the one in the chunk left.
                way.push_back({graph_.cell_of(id, visit.chunk).middle()});
                way.push_back({graph_.cell_of(id, before.chunk).middle()});
            }
        }
        way.push_back({from_.cell.middle()});
        std::reverse(way.begin(), way.end());
        return way;
    }

    ChunkGraph& graph_;
    const Bearings& bearings_;
    const WayEnd &first_, &last_;
    const Node from_, to_;
    const int last_chunk_;
    const std::vector<std::uint16_t> last_costs_;
    std::vector<std::uint64_t> queue_;  ///< the estimated cost of the whole way, then the node
};

std::vector<ChunkGraph::Stop> ChunkGraph::way(const WayEnd& from, const WayEnd& to,
                                              const Bearings& bearings) {
    // A search that never arrives would look at the whole map first.
    const bool is_cut_off = to.sides.empty() && is_shut_off(to.cell, from.cell);
    // The test is skipped for a goal that can be reached along a deck, since it looks at the
    // goal's cell alone.
    return is_cut_off ? std::vector<Stop>() : Search(*this, from, to, bearings).way();
}

std::vector<ChunkGraph::Node> ChunkGraph::nodes_from(Cell cell) {
    const int number = number_of(cell);
    const std::vector<Node>& nodes = chunk(number).nodes;
    const auto costs = costs_from(cell, number, nodes);
    std::vector<Node> reached;
    for (std::size_t i = 0; i < nodes.size(); ++i)
        if (costs[i] != NO_WAY) reached.push_back(nodes[i]);
    return reached;
}

// Floods outwards from the goal, door by door. It says true only if the flood ends by itself and
// the start shares none of its doors; a deck or 64 doors make the space too large to judge, and
// the answer is false.
bool ChunkGraph::is_shut_off(Cell cell, Cell from) {
    constexpr std::size_t MANY = 64;
    std::vector<std::pair<std::uint32_t, int>> doors;  // with the chunks into which they lead
    const auto leads_on = [&](std::uint32_t id) {
        return std::ranges::any_of(doors, [id](const auto& door) { return door.first == id; });
    };
    const auto add = [&](const Node& node, int number) {
        // Both sides of a door carry the same id, so it is listed once and the flood can't run in
        // circles.
        if (!leads_on(node.id))
            doors.emplace_back(node.id, node.id < first_end() ? beyond(node.id, number) : BY_DECK);
    };
    for (const Node& node : nodes_from(cell)) add(node, number_of(cell));
    for (std::size_t next = 0; next < doors.size(); ++next) {
        // These are copies, because add() may move the list while it grows.
        const auto [id, number] = doors[next];
        if (number == BY_DECK || doors.size() >= MANY) return false;
        const Chunk& beyond = chunk(number);
        const std::size_t count = beyond.nodes.size();
        const auto place =
            static_cast<std::size_t>(std::ranges::find(beyond.nodes, id, &Node::id) - beyond.nodes.begin());
        for (std::size_t i = 0; i < count; ++i)
            if (beyond.costs[place * count + i] != NO_WAY) add(beyond.nodes[i], number);
    }
    const Node start{0, from};
    // Within one chunk the two cells can be joined without any door, which the comparison of doors
    // would miss.
    const bool is_beside = number_of(cell) == number_of(from) &&
                           costs_from(cell, number_of(cell), std::span(&start, 1))[0] != NO_WAY;
    return !is_beside && std::ranges::none_of(nodes_from(from), leads_on, &Node::id);
}

// Door 56 lies on border 7, the lower one of chunk 3; with 4 chunks in a row it joins chunks 3 and
// 7.
int ChunkGraph::beyond(std::uint32_t door, int chunk) const {
    const int border = static_cast<int>(door) / MOST_DOORS, owner = border / 2;
    const int other = border % 2 == 0 ? owner + 1 : owner + across_;
    return chunk == owner ? other : owner;
}

// The door must be among the chunk's present nodes, as nothing is looked up anew here. That holds
// for chunks the search has just passed through.
Cell ChunkGraph::cell_of(std::uint32_t door, int chunk) const {
    const std::vector<Node>& nodes = chunks_[static_cast<std::size_t>(chunk)].nodes;
    return std::ranges::find(nodes, door, &Node::id)->cell;
}
