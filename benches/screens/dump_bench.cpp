#include <benchmark/benchmark.h>

#include "benches/screens/town.h"
#include "screens/dev/outside/dump.h"
#include "screens/windows/city/list.h"
#include "staging/land.h"

namespace {

/// What a frame takes longer when a tool asks for the screen: the map, with a long window over it.
void dump_of_map(benchmark::State& state) {
    dev::Player& player = town();
    staging::reveal_all(player.game());
    player.screen.show_screen(View::map);
    player.wait(1);
    player.windows().open(window::quests);
    player.wait(1);
    for (auto _ : state) benchmark::DoNotOptimize(dev::dump(player.app, player.screen));
    player.windows().close_all();
    player.screen.show_screen(View::city);
    state.SetLabel("<=3ms");
}
BENCHMARK(dump_of_map)->Unit(benchmark::kMillisecond);

}  // namespace
