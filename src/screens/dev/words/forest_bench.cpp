#include "base/random.h"
#include "kingdom/decor.h"
#include "kingdom/forest.h"
#include "nav/nav_grid.h"
#include "screens/dev/words/deeds.h"
#include "screens/dev/words/lines.h"

// What forests take on a ring map, and what they cost the pathfinder.

namespace {

using dev::ms_of;
using dev::tenth;

constexpr std::int64_t SEED = 4242;

struct Searches {
    double avg = 0, max = 0;
    int fail = 0;

    static constexpr Fields fields{field("avg", &Searches::avg), field("max", &Searches::max),
                                   field("fail", &Searches::fail)};
};

/// Times in milliseconds, "off" without the forest and "on" with it.
struct ForestBench {
    std::vector<double> mask_ms;
    std::string digest_4242, digest_1, digest_7;
    double decor_ms = 0;
    std::size_t decor_n = 0;
    double grid_off_ms = 0, grid_on_ms = 0;
    Searches path_off, path_on;
    std::size_t n = 0;

    static constexpr Fields fields{field("mask_ms", &ForestBench::mask_ms),
                                   field("digest_4242", &ForestBench::digest_4242),
                                   field("digest_1", &ForestBench::digest_1),
                                   field("digest_7", &ForestBench::digest_7),
                                   field("decor_ms", &ForestBench::decor_ms),
                                   field("decor_n", &ForestBench::decor_n),
                                   field("grid_off_ms", &ForestBench::grid_off_ms),
                                   field("grid_on_ms", &ForestBench::grid_on_ms),
                                   field("path_off", &ForestBench::path_off),
                                   field("path_on", &ForestBench::path_on),
                                   field("n", &ForestBench::n)};
};

using Ways = std::vector<std::pair<Vec2, Vec2>>;

/// As long as those of armies, between places where one can stand.
Ways some_ways(const Cells& closed, int count) {
    constexpr double SHORTEST = 10, LONGEST = 80;
    Random random(SEED);
    const auto place = [&] {
        for (;;) {
            const double x = random.real(0, closed.side());
            const double y = random.real(0, closed.side());
            if (!closed.has(Cell::at({x, y}))) return Vec2{x, y};
        }
    };
    Ways ways;
    while (std::ssize(ways) < count) {
        const Vec2 from = place();
        const Vec2 to = place();
        const double length = from.distance(to);
        if (length >= SHORTEST && length <= LONGEST) ways.emplace_back(from, to);
    }
    return ways;
}

Searches search(NavGrid& grid, const Ways& ways) {
    Searches searches;
    dev::Times times;
    for (const auto& way : ways) {
        bool is_found = false;
        times.add(ms_of([&] { is_found = !grid.find(way.first, way.second).points.empty(); }));
        searches.fail += !is_found;
    }
    const auto hundredth = [](double ms) { return math::round(ms * 100) / 100; };
    searches.avg = hundredth(times.sum / std::max(1, times.count));
    searches.max = hundredth(times.most);
    return searches;
}

}  // namespace

std::string dev::measure_forest(int count) {
    const auto before = std::exchange(forest::tried, true);  // small kingdoms have none of their own
    ForestBench bench;
    const auto grow = [&](std::int64_t seed) {
        const Kingdom land(seed, Kingdom::SIZE, 2);
        bench.mask_ms.push_back(tenth(ms_of([&] { std::ignore = land.forest(); })));
        return land.forest() ? land.forest()->digest : "";
    };
    bench.digest_4242 = grow(SEED);
    bench.digest_1 = grow(1);
    bench.digest_7 = grow(7);
    Kingdom bare(SEED, Kingdom::SIZE, 2);
    bare.await_forest();
    const Kingdom grown(SEED, Kingdom::SIZE, 2);
    std::ignore = grown.forest();
    bench.decor_ms = tenth(ms_of([&] { bench.decor_n = decor(grown).size(); }));
    NavGrid off(bare), on(grown);
    bench.grid_off_ms = tenth(ms_of([&] { off.follow(0); }));
    bench.grid_on_ms = tenth(ms_of([&] { on.follow(0); }));
    const Ways ways = some_ways(on.ground().terrain(), count);
    bench.n = ways.size();
    bench.path_off = search(off, ways);
    bench.path_on = search(on, ways);
    forest::tried = before;
    return json::text(bench);
}
