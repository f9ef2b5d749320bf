/*
 * Times the search for ways through a large kingdom, along with blocking marches, building the
 * grid and preparing it in frames. life() and grid() keep one kingdom and one grid for most of the
 * measurements, and each call of grid() first catches up with what has changed. pairs() draws the
 * same ends for a search and its baseline, and measure() goes through the cases in turn and adds
 * the slowest as the counter worst. Whoever changes the shared kingdom must put it back, as
 * city_moves does.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include "base/clock.h"
#include "kingdom/settled_kingdom.h"
#include "nav/roadblocks.h"
#include "nav/router.h"
#include "tests/nav/plain_way.h"

namespace {

/// A large kingdom with 1,280 cities and 24,000 other objects.
SettledKingdom& life() {
    // The data is loaded before the kingdom is made from it.
    static SettledKingdom life = [] {
        use_data(Data::load("data"));
        return SettledKingdom(1, 1200, 2);
    }();
    // True on the first call only, since the cities stay once they are settled.
    if (life.kingdom.objects.of(ObjectKind::player).empty()) life.settle(1280);
    return life;
}

// prep() returns true while there is work left, so the grid is ready when it is handed out. In a
// timed loop this catching up is part of the time: little if nothing has changed, and the very
// thing measured in city_moves.
NavGrid& grid() {
    static NavGrid grid(life().kingdom);
    grid.follow(life().now);
    while (grid.prep(1000)) {
    }
    return grid;
}

struct Pair {
    Vec2 from, to;
};
/// Random open places, at most so far apart on either axis.
std::vector<Pair> pairs(double far, const Ground& ground = grid().ground()) {
    // The fixed seed makes two calls with the same distance and ground return the same pairs, so
    // way and way_baseline search between the same points.
    Random random(5);
    const Cells closed = PlainWay(ground).closed;
    const double half = (closed.side() - 1) / 2.0;
    // Draws again until the cell is open, so the ground must have open cells within reach.
    const auto draw = [&](Vec2 around, double reach) {
        for (;;) {
            const double x = random.real(around.x - reach, around.x + reach);
            const double y = random.real(around.y - reach, around.y + reach);
            if (!closed.has(Cell::at({x, y}))) return Vec2{x, y};
        }
    };
    std::vector<Pair> pairs;
    while (pairs.size() < 300) {
        const Vec2 from = draw({half, half}, half);
        const Vec2 to = draw(from, far);
        // The second point comes from a square, and its corners are too far: with far = 60 an
        // offset of (50, 50) is about 70.7 away. Such a pair is dropped and both ends are drawn
        // anew.
        if (from.distance(to) <= far) pairs.push_back({from, to});
    }
    return pairs;
}

/// Measures one case after the other: their mean, and the one that takes longest whenever it comes.
template <class Run>
void measure(benchmark::State& state, std::size_t count, Run run) {
    // Keeps the best time of each case over all its turns, so a single disturbance doesn't make a
    // case look slow. count must not be 0, since the next case is found by % count.
    std::vector<double> best(count, 1e9);
    std::size_t next = 0;
    for (auto _ : state) {
        const double start = clocks::steady();
        run(next);
        best[next] = std::min(best[next], clocks::steady() - start);
        next = (next + 1) % count;
    }
    // Cases that never had a turn still hold 1e9 and would win as the worst. way_baseline has 100
    // iterations for 300 pairs, so 200 are erased here.
    std::erase(best, 1e9);
    // From seconds to milliseconds, the unit of the limits for worst.
    state.counters["worst"] = *std::ranges::max_element(best) * 1000;
}

// The pairs are drawn before the loop, which also prepares the grid, so the time is that of the
// searches.
void way(benchmark::State& state) {
    const std::vector<Pair> ways = pairs(static_cast<double>(state.range()));
    measure(state, ways.size(), [&](std::size_t i) {
        benchmark::DoNotOptimize(grid().find(ways[i].from, ways[i].to).points.data());
    });
    // Long ways get more time in the mean than those of 60 and less.
    state.SetLabel(state.range() > 60 ? "<=1ms <=5worst" : "<=0.1ms <=3worst");
}
void way_baseline(benchmark::State& state) {
    const std::vector<Pair> ways = pairs(static_cast<double>(state.range()));
    PlainWay plain(grid().ground());
    measure(state, ways.size(),
            [&](std::size_t i) { benchmark::DoNotOptimize(plain.find(ways[i].from, ways[i].to).data()); });
}
BENCHMARK(way)->Arg(1200)->Arg(60)->Iterations(900)->Unit(benchmark::kMillisecond);
// The arguments must match those of way, since the reporter compares names such as way/60 and
// way_baseline/60. 900 iterations give each of the 300 pairs three turns; the baseline gets
// through the first 100 once.
BENCHMARK(way_baseline)->Arg(1200)->Arg(60)->Iterations(100)->Unit(benchmark::kMillisecond);

void way_at_war(benchmark::State& state) {
    SettledKingdom war(6, Kingdom::WAR_SIZE, 1);
    war.settle(60);
    // Hides the function of the same name. The ground is passed to pairs() for that reason: by
    // default it would draw points on the shared kingdom.
    NavGrid grid(war.kingdom);
    grid.follow(war.now);
    const std::vector<Pair> ways = pairs(Kingdom::WAR_SIZE, grid.ground());
    measure(state, ways.size(), [&](std::size_t i) {
        benchmark::DoNotOptimize(grid.find(ways[i].from, ways[i].to).points.data());
    });
    state.SetLabel("<=1ms <=5worst");
}
BENCHMARK(way_at_war)->Iterations(900)->Unit(benchmark::kMillisecond);

/// Out of the wall, and up to the spot beside the target.
void whole_order(benchmark::State& state) {
    struct Order {
        const MapObject *city, *target;
    };
    // At most one order for each city: the first camp found between 45 and 60 away. A city without
    // one is left out. The pointers lead into the shared kingdom, whose objects stay unchanged
    // while this runs.
    std::vector<Order> orders;
    for (const MapObject* const city : life().kingdom.objects.of(ObjectKind::player))
        for (const MapObject* const target : life().kingdom.objects.near(city->at(), 60))
            if (target->kind == ObjectKind::camp && target->at().distance(city->at()) > 45) {
                orders.push_back({city, target});
                break;
            }
    // A new Router for every order, so the cost of making one is counted. The target's id is
    // passed as free, so that the camp marched to isn't an obstacle on the way to itself.
    measure(state, orders.size(), [&](std::size_t i) {
        const auto [city, target] = orders[i];
        const Traveller who{.home = city->at(), .race = city->race, .uid = city->uid};
        Router router(grid(), who, life().now);
        const std::array free{target->id};
        const Route route = router.exit_edge(router.march_route(city->at(), target->at(), free), free);
        benchmark::DoNotOptimize(router.edge_path_to(route, *target).points.data());
    });
    state.SetLabel("<=0.3ms <=5worst");
}
// With 1,280 cities at most, 4,000 iterations give every order at least three turns.
BENCHMARK(whole_order)->Iterations(4000)->Unit(benchmark::kMillisecond);

/// What no army can do, or only after a long search.
void worst_wishes(benchmark::State& state) {
    const Kingdom& kingdom = life().kingdom;
    const MapObject& city = *kingdom.objects.of(ObjectKind::player).front();
    // The middle, a point far outside the kingdom, and three of its corners.
    std::vector<Vec2> goals{kingdom.center(), {1e12, -1e12}, {1200, 0}, {0, 1200}, {1200, 1200}};
    // In the middle of water, rock and forest, and behind all gates.
    for (const WaterLine& line : kingdom.terrain().lines())
        goals.push_back(line.points[line.points.size() / 3]);
    // Looks at 13 columns of 39 cells, 507 in all, and keeps those that the terrain closes.
    const Cells& terrain = grid().ground().terrain();
    for (int x = 5; x < 1200; x += 97)
        for (int y = 5; y < 1200; y += 31)
            if (terrain.has({x, y})) goals.push_back({1.0 * x, 1.0 * y});
    measure(state, goals.size(), [&](std::size_t i) {
        const Traveller who{.home = city.at(), .race = city.race, .uid = city.uid};
        Router router(grid(), who, life().now);
        benchmark::DoNotOptimize(router.exit_edge(router.march_route(city.at(), goals[i])).points.data());
    });
    state.SetLabel("<=15worst");
}
BENCHMARK(worst_wishes)->Iterations(600)->Unit(benchmark::kMillisecond);

// The city jumps 3 to the side and back in turn, so each iteration gives grid() a change to follow
// before it searches past the city. That work is meant to be in the time.
void city_moves(benchmark::State& state) {
    const MapObject& city = *life().kingdom.objects.of(ObjectKind::player).front();
    const Vec2 home = city.at();
    int moves = 0;
    for (auto _ : state) {
        life().kingdom.objects.change(city.id, [&](MapObject& moved) { moved.x = home.x + ++moves % 2 * 3; });
        benchmark::DoNotOptimize(grid().find(home + Vec2{-12, 9}, home + Vec2{15, -8}).points.data());
    }
    // Put back for the measurements that follow: after an odd number of moves the city stands 3
    // away from home.
    life().kingdom.objects.change(city.id, [&](MapObject& moved) { moved.x = home.x; });
    state.SetLabel("<=1ms");
}
BENCHMARK(city_moves)->Unit(benchmark::kMillisecond);

void marches_stopped(benchmark::State& state) {
    std::vector<std::vector<Vec2>> ways;
    for (const Pair& pair : pairs(100)) ways.push_back(grid().find(pair.from, pair.to).points);
    // Repeats the 300 ways in order until there are 5,000; i also runs on over the copies.
    for (std::size_t i = 0; ways.size() < 5000; ++i) ways.push_back(ways[i]);
    std::vector<Obstacle> added;
    // Each obstacle lies on the second point of a way, of numbers 0, 7, 14 up to 63, so some
    // marches really are stopped. These ways need at least two points.
    for (int i = 0; i < 10; ++i)
        added.push_back({Id("new"), ObjectKind::camp, Cell::at(ways[static_cast<std::size_t>(7 * i)][1])});
    for (auto _ : state) {
        const Roadblocks roadblocks(added);
        benchmark::DoNotOptimize(
            std::ranges::count_if(ways, [&](const auto& way) { return roadblocks.block(way, "k1"_id); }));
    }
    state.SetLabel("<=1ms");
}
BENCHMARK(marches_stopped)->Unit(benchmark::kMillisecond);

// Large blocks are mapped on their own and missing from uordblks, so hblkhd is added.
std::size_t memory_in_use() {
    const auto info = mallinfo2();
    return info.uordblks + info.hblkhd;
}

void grid_made(benchmark::State& state) {
    const Kingdom& kingdom = life().kingdom;
    // Drawn before the loop, because this builds the shared grid, whose memory would otherwise be
    // counted.
    const std::vector<Pair> ways = pairs(1200);
    double megabytes = 0;
    for (auto _ : state) {
        const std::size_t before = memory_in_use();
        NavGrid made(kingdom);
        made.follow(life().now);
        while (made.prep(1000)) {
        }
        // The searches aren't timed, but they come before memory is read, so that what the grid
        // keeps from them is in the figure. The grid is destroyed after the clock runs again, so
        // that is part of the time.
        state.PauseTiming();
        for (const Pair& pair : ways) made.find(pair.from, pair.to);
        made.find(ways[0].from, ways[0].to, {.all = true});
        megabytes = static_cast<double>(memory_in_use() - before) / 1e6;
        state.ResumeTiming();
    }
    state.counters["MB"] = megabytes;
    state.SetLabel("<=200ms <=16MB");
}
BENCHMARK(grid_made)->Unit(benchmark::kMillisecond);

/// What a client does in a frame while it prepares, from the first one with a new grid on: the longest frame,
/// of the run that was disturbed least.
void preparing_frame(benchmark::State& state) {
    // Infinite, so that the first run replaces it.
    double longest = std::numeric_limits<double>::infinity();
    for (auto _ : state) {
        double worst = 0, start = clocks::steady();
        NavGrid made(life().kingdom);
        for (bool more = true; more;) {
            // Each turn of this loop stands for one frame. While begin_follow() returns true the
            // frame does nothing else; after that, small portions of prep() follow until none is
            // left.
            if (!made.begin_follow(life().now)) {
                made.follow(life().now);
                more = made.prep(4);
            }
            const double end = clocks::steady();
            // exchange returns the old start and sets the new one, so frames follow without a gap:
            // from 10.000 to 10.006 is 6 ms, and the next starts at 10.006. The first also holds
            // the making of the grid.
            worst = std::max(worst, (end - std::exchange(start, end)) * 1000);
        }
        longest = std::min(longest, worst);
    }
    state.counters["worst"] = longest;
    state.SetLabel("<=8worst");
}
BENCHMARK(preparing_frame)->Unit(benchmark::kMillisecond);

}  // namespace
