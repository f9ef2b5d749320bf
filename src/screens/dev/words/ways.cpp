/*
 * Times pathfinding on a kingdom made from a fixed seed and returns the figures as JSON. One
 * WaysBench passes through the stages, each filling in its own part: reading the world, preparing
 * the navigation graph in small steps, long searches across the map, and marches out of the home
 * zone. They share one GameState and its grid, so their order matters: the searches are meant to
 * run on the graph that look_ahead has prepared, and a stage that finds nothing to measure leaves
 * its figures at 0.
 */
#include "base/profile.h"
#include "game/march/routes.h"
#include "game/march/send_path.h"
#include "game/new_game.h"
#include "kingdom/kingdom.h"
#include "nav/nav_grid.h"
#include "protocol/messages.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"
#include "staging/land.h"
#include "staging/states/parts.h"

// What the pathfinder takes on a large kingdom.

namespace {

using dev::ms_of;
using dev::tenth;
using dev::Times;

constexpr double BUDGET_MS = 4;  ///< of a frame, as the client gives it

/// What our pathfinder has no use for stays 0, or empty.
struct WaysBench {
    int size = 0;
    // Taken before the game exists. The later world_mem_mb and mem_mb are totals too, so subtract
    // this to see what the game added.
    double mem0_mb = 0;
    int world_ms = 0;
    std::size_t world_json_kb = 0;
    double world_parse_ms = 0;
    bool mask_adopt = false;
    double mask_adopt_ms = 0, mask_build_ms = 0;
    double world_mem_mb = 0;
    int graph_ms = 0, graph_steps = 0;
    double graph_step_max_ms = 0, graph_step_sum_ms = 0, graph_begin_ms = 0;
    std::vector<double> graph_unit_max_ms;
    int graph_frames_60 = 0;
    double graph_mb = 0;
    std::size_t graph_nodes = 0;
    int hier_n = 0;
    double hier_avg_ms = 0, hier_max_ms = 0;
    int full_n = 0;
    double full_avg_ms = 0, full_max_ms = 0;
    // Failed searches, first by the grid, then cell by cell. They cover different numbers of
    // pairs, hier_n and full_n, so the bare counts can't be compared.
    std::array<int, 2> fails_hier_full{};
    int hier_used = 0;
    double hier_ids_ms = 0, smooth_all_ms = 0, smooth_max_ms = 0;
    int win_dirty_steps = 0, win_n = 0;
    double win_avg_ms = 0, win_max_ms = 0;
    int win_fallback = 0;
    std::int64_t win_finds = 0;
    double win_find_max_ms = 0;
    int win_ring_skip = 0;
    double send10_ms = 0;
    int send10_hits = 0;
    // Total at the very end, when the graph and whatever the searches have left in the game are
    // still held.
    double mem_mb = 0;

    static constexpr Fields fields{field("size", &WaysBench::size),
                                   field("mem0_mb", &WaysBench::mem0_mb),
                                   field("world_ms", &WaysBench::world_ms),
                                   field("world_json_kb", &WaysBench::world_json_kb),
                                   field("world_parse_ms", &WaysBench::world_parse_ms),
                                   field("mask_adopt", &WaysBench::mask_adopt),
                                   field("mask_adopt_ms", &WaysBench::mask_adopt_ms),
                                   field("mask_build_ms", &WaysBench::mask_build_ms),
                                   field("world_mem_mb", &WaysBench::world_mem_mb),
                                   field("graph_ms", &WaysBench::graph_ms),
                                   field("graph_steps", &WaysBench::graph_steps),
                                   field("graph_step_max_ms", &WaysBench::graph_step_max_ms),
                                   field("graph_step_sum_ms", &WaysBench::graph_step_sum_ms),
                                   field("graph_begin_ms", &WaysBench::graph_begin_ms),
                                   field("graph_unit_max_ms", &WaysBench::graph_unit_max_ms),
                                   field("graph_frames_60", &WaysBench::graph_frames_60),
                                   field("graph_mb", &WaysBench::graph_mb),
                                   field("graph_nodes", &WaysBench::graph_nodes),
                                   field("hier_n", &WaysBench::hier_n),
                                   field("hier_avg_ms", &WaysBench::hier_avg_ms),
                                   field("hier_max_ms", &WaysBench::hier_max_ms),
                                   field("full_n", &WaysBench::full_n),
                                   field("full_avg_ms", &WaysBench::full_avg_ms),
                                   field("full_max_ms", &WaysBench::full_max_ms),
                                   field("fails_hier_full", &WaysBench::fails_hier_full),
                                   field("hier_used", &WaysBench::hier_used),
                                   field("hier_ids_ms", &WaysBench::hier_ids_ms),
                                   field("smooth_all_ms", &WaysBench::smooth_all_ms),
                                   field("smooth_max_ms", &WaysBench::smooth_max_ms),
                                   field("win_dirty_steps", &WaysBench::win_dirty_steps),
                                   field("win_n", &WaysBench::win_n),
                                   field("win_avg_ms", &WaysBench::win_avg_ms),
                                   field("win_max_ms", &WaysBench::win_max_ms),
                                   field("win_fallback", &WaysBench::win_fallback),
                                   field("win_finds", &WaysBench::win_finds),
                                   field("win_find_max_ms", &WaysBench::win_find_max_ms),
                                   field("win_ring_skip", &WaysBench::win_ring_skip),
                                   field("send10_ms", &WaysBench::send10_ms),
                                   field("send10_hits", &WaysBench::send10_hits),
                                   field("mem_mb", &WaysBench::mem_mb)};
};

/// What a client has to read before it can show the kingdom.
void read_world(WaysBench& bench, GameState& game) {
    const Kingdom& land = *game.kingdom;
    const FieldMask* const forest = land.forest();
    // Without a forest mask all the figures of this stage stay 0.
    if (!forest) return;
    const FieldMaskPack pack = forest->pack();
    const std::string objects = json::text(land.objects, Form::wire);
    // Whole kilobytes, rounded down: 2047 bytes count as 1.
    bench.world_json_kb = (objects.size() + json::text(pack, Form::wire).size()) / 1024;
    MapObjects read;
    bench.world_parse_ms =
        tenth(ms_of([&] { std::ignore = json::parse(objects, read, {.form = Form::wire}); }));
    // The copy shares seed, size and map_v with the land, so the pack is offered to a kingdom of
    // the same making. Its forest() is timed before it adopts the pack, so that the build time
    // owes nothing to the ready mask.
    Kingdom copy(land.seed(), land.size(), land.map_v());
    bench.mask_build_ms = tenth(ms_of([&] { std::ignore = copy.forest(); }));
    bench.mask_adopt_ms = tenth(ms_of([&] { bench.mask_adopt = copy.adopt_forest(pack); }));
}

// Prepares the graph as a client would, one budgeted step per frame, until neither begin_follow
// nor prep has more to do. When begin_follow returns true, prep isn't called in that step. The
// first step is also kept by itself, and MOST ends the loop should the work never finish. It needs
// game.nav to be set already, since it calls through it first.
void look_ahead(WaysBench& bench, GameState& game) {
    constexpr int MOST = 20'000;
    Times steps;
    const double before = dev::memory_in_use();
    for (bool goes_on = true; goes_on && steps.count < MOST;) {
        const double ms = ms_of([&] {
            goes_on = game.nav->begin_follow(game.now(), game.home_pos()) || rules::nav(game).prep(BUDGET_MS);
        });
        if (steps.count == 0) bench.graph_begin_ms = tenth(ms);
        steps.add(ms);
    }
    // Cut to whole milliseconds, while graph_step_sum_ms keeps a tenth: 812.76 gives 812 here and
    // 812.8 there.
    bench.graph_ms = static_cast<int>(steps.sum);
    bench.graph_steps = bench.graph_frames_60 = steps.count;
    bench.graph_step_max_ms = tenth(steps.most);
    bench.graph_step_sum_ms = tenth(steps.sum);
    bench.graph_mb = tenth(dev::memory_in_use() - before);
    bench.graph_nodes = game.nav->count_nodes();
}

// The pointers lead into the kingdom's own objects, so they hold only while that list isn't
// changed. They keep its order, which makes the picks below repeatable.
std::vector<const MapObject*> those(const GameState& game, std::initializer_list<ObjectKind> kinds) {
    std::vector<const MapObject*> found;
    for (const MapObject& object : game.kingdom->objects)
        if (std::ranges::find(kinds, object.kind) != kinds.end()) found.push_back(&object);
    return found;
}

/// The same way once more, cell by cell over the whole map.
void find_fully(WaysBench& bench, const Ground& ground, const MapObject& from, const MapObject& to,
                Times& times) {
    const Id free[] = {from.id, to.id};
    Cells closed = ground.terrain();
    ground.mark(closed, ground.terrain(), closed.map(), free);
    // Opens the cells of decks after the marking, so that a deck stays passable whatever was
    // closed beneath it. This and the copying lie outside the timed part, which is the search
    // alone.
    for (const Deck& deck : ground.decks().all())
        for (const Cell cell : deck.cells) closed.set(cell, false);
    CellSearch search;
    times.add(ms_of([&] {
        bench.fails_hier_full[1] +=
            search.way(closed, closed.map(), Cell::at(from.at()), Cell::at(to.at())).empty();
    }));
}

// Measures up to the wanted number of searches from players to camps, holy sites and bosses. The
// strides 7 and 13 mix the pairs without chance: with 10 starts and 20 ends, k = 3 takes start 1
// and end 19. Pairs nearer than a quarter of the side are skipped, below 300 on a side of 1200, so
// the tries are capped at 20 for each search wanted.
void find_ways(WaysBench& bench, GameState& game, int wanted) {
    const auto starts = those(game, {ObjectKind::player, ObjectKind::ai});
    const auto ends = those(game, {ObjectKind::camp, ObjectKind::holy, ObjectKind::boss});
    constexpr int FULL = 5;
    Times times, full, graph, taut;
    NavGrid& grid = rules::nav(game);
    // The split into graph and smoothing comes from the profile, so it is switched on here and put
    // back at the end.
    const bool was_on = std::exchange(profile::on, true);
    for (std::size_t k = 0;
         times.count < wanted && static_cast<int>(k) < 20 * wanted && !starts.empty() && !ends.empty(); ++k) {
        const MapObject &from = *starts[7 * k % starts.size()], &to = *ends[13 * k % ends.size()];
        if (from.at().distance(to.at()) < game.kingdom->size() * 0.25) continue;
        const Id free[] = {to.id};
        bool found = false;
        // Emptied before each search, so that what is read below belongs to this one alone.
        profile::spent.clear();
        times.add(ms_of([&] { found = !grid.find(from.at(), to.at(), {.free = free}).points.empty(); }));
        bench.fails_hier_full[0] += !found;
        bench.hier_used += profile::spent.contains("nav.graph");
        graph.add(profile::spent.get("nav.graph") / 1000);
        taut.add(profile::spent.get("nav.taut") / 1000);
        // Only the first five pairs are searched again in full. It comes after the profile has
        // been read, so it can't add to those figures.
        if (full.count < FULL) find_fully(bench, grid.ground(), from, to, full);
    }
    bench.hier_n = times.count;
    bench.hier_avg_ms = times.mean();
    bench.hier_max_ms = tenth(times.most);
    // Rounded to hundredths, as the share is small: 0.37 ms over 20 searches gives 0.02. The lower
    // bound of 1 avoids dividing by zero when no pair was far enough.
    bench.hier_ids_ms = math::round(100 * graph.sum / std::max(1, graph.count)) / 100;
    bench.smooth_all_ms = tenth(taut.sum);
    bench.smooth_max_ms = tenth(taut.most);
    bench.full_n = full.count;
    bench.full_avg_ms = full.mean();
    bench.full_max_ms = tenth(full.most);
    profile::on = was_on;
}

void find_marches(WaysBench& bench, GameState& game) {
    constexpr std::size_t MOST = 10;
    const Zones& zones = game.kingdom->terrain().zones;
    const Zone own = zones.zone_of(game.home_pos());
    std::vector<const MapObject*> targets = those(game, {ObjectKind::camp});
    // Camps in the home zone are dropped, so that every march measured has to reach another zone.
    std::erase_if(targets, [&](const MapObject* camp) { return zones.zone_of(camp->at()) == own; });
    if (targets.empty()) return;
    const auto army = [](int more) { return Army{{staging::FOOT, 50.0 + more}}; };
    NavGrid& grid = rules::nav(game);
    // Finishes what preparation is left, so that it isn't charged to the marches. The last step,
    // which finds nothing more to do, counts too, so the figure is at least 1.
    for (bool goes_on = true; goes_on; ++bench.win_dirty_steps) goes_on = grid.prep(BUDGET_MS);
    const std::int64_t before = grid.stat.n;
    // The longest search is reset, while the count runs on and is compared with its value before.
    grid.stat.max_us = 0;
    Times times;
    for (std::size_t j = 0; j < std::min(MOST, targets.size()); ++j) {
        const MapObject& target = *targets[17 * j % targets.size()];
        const Id free[] = {target.id};
        Route route;
        // The route and its exit_edge are timed together, as one march.
        times.add(ms_of([&] {
            route = rules::march_route(game, game.home_pos(), target.at(), army(0), free);
            route = rules::exit_edge(game, std::move(route), army(0), free);
        }));
        bench.win_fallback += route.fallback;
    }
    bench.win_n = times.count;
    bench.win_avg_ms = times.mean();
    bench.win_max_ms = tenth(times.most);
    // Read before the cached paths below, whose searches would otherwise be counted in.
    bench.win_finds = grid.stat.n - before;
    bench.win_find_max_ms = tenth(grid.stat.max_us / 1000);

    // Asks ten times for the same camp with armies of 50 to 59 foot, to see how often the path is
    // reused.
    SendPath cached;
    const MapObject& first = *targets.front();
    const std::int64_t searches = grid.stat.n;
    const double all = ms_of([&] {
        for (int j = 0; j < static_cast<int>(MOST); ++j) {
            const std::int64_t asked = grid.stat.n;
            cached.path(game, army(j), first.id, first.at());
            // A hit is an ask that starts no search, once an earlier one has. If the count goes
            // from 100 to 102 on the first ask and then stays, the other nine are hits; the first
            // can't be one, so 9 is the most.
            bench.send10_hits += grid.stat.n == asked && asked > searches;
        }
    });
    bench.send10_ms = tenth(all);
}

}  // namespace

// Takes the number of long searches and the side of the kingdom. The seed is fixed, so that runs
// with the same arguments are comparable.
std::string dev::measure_ways(int count, int side) {
    constexpr std::int64_t SEED = 4242;
    WaysBench bench{.size = side, .mem0_mb = tenth(memory_in_use())};
    GameClock clock;
    GameState game(clock);
    new_game(game, Race::humans, SEED);
    bench.world_ms = static_cast<int>(ms_of([&] { staging::found_land(game, 2, side, SEED); }));
    read_world(bench, game);
    bench.world_mem_mb = tenth(memory_in_use());
    look_ahead(bench, game);
    find_ways(bench, game, count);
    find_marches(bench, game);
    bench.mem_mb = tenth(memory_in_use());
    return json::text(bench);
}
