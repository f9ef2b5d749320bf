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

struct Grown {
    std::int64_t seed = 0;
    double ms = 0;
    std::string digest;

    static constexpr Fields fields{field("seed", &Grown::seed), field("ms", &Grown::ms),
                                   field("digest", &Grown::digest)};
};

struct Searches {
    double grid_ms = 0;
    int n = 0;
    double avg_ms = 0, max_ms = 0;
    int fails = 0;

    static constexpr Fields fields{field("grid_ms", &Searches::grid_ms), field("n", &Searches::n),
                                   field("avg_ms", &Searches::avg_ms), field("max_ms", &Searches::max_ms),
                                   field("fails", &Searches::fails)};
};

struct ForestBench {
    std::vector<Grown> masks;
    double decor_ms = 0;
    Searches without, with;

    static constexpr Fields fields{field("masks", &ForestBench::masks),
                                   field("decor_ms", &ForestBench::decor_ms),
                                   field("off", &ForestBench::without), field("on", &ForestBench::with)};
};

Searches search(const Kingdom& land, int count) {
    NavGrid grid(land);
    Searches searches;
    searches.grid_ms = tenth(ms_of([&] { grid.follow(0); }));
    dev::Times times;
    Random random(SEED);
    const auto place = [&] {
        const double x = random.real(0, land.size());
        const double y = random.real(0, land.size());
        return Vec2{x, y};
    };
    for (int i = 0; i < count; ++i) {
        const Vec2 from = place();
        const Vec2 to = place();
        bool is_found = false;
        times.add(ms_of([&] { is_found = !grid.find(from, to).points.empty(); }));
        searches.fails += !is_found;
    }
    searches.n = times.count;
    searches.avg_ms = times.mean();
    searches.max_ms = tenth(times.most);
    return searches;
}

}  // namespace

std::string dev::measure_forest(int count) {
    const auto before = std::exchange(forest::tried, true);  // small kingdoms have none of their own
    ForestBench bench;
    for (const std::int64_t seed : {SEED, std::int64_t{1}, std::int64_t{7}}) {
        const Kingdom land(seed, Kingdom::SIZE, 2);
        const double ms = ms_of([&] { std::ignore = land.forest(); });
        bench.masks.push_back({seed, tenth(ms), land.forest() ? land.forest()->digest : ""});
    }
    Kingdom bare(SEED, Kingdom::SIZE, 2);
    bare.await_forest();
    const Kingdom grown(SEED, Kingdom::SIZE, 2);
    bench.without = search(bare, count);
    bench.with = search(grown, count);
    bench.decor_ms = tenth(ms_of([&] { std::ignore = decor(grown); }));
    forest::tried = before;
    return json::text(bench);
}
