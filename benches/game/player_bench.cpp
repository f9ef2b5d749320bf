/*
 * Times what a player's state costs a server or a disk: ticking 10,000 idle players, writing and
 * reading the state as text, and starting a save. The helper settle fills a player with the same
 * contents each time, and stored_player gives the text that the speeds are computed from. The
 * baselines do the JSON work through a Boost.JSON tree for comparison. Boost's src.hpp compiles
 * the library into this source, so no other source of the same program may include it.
 */
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <boost/json/src.hpp>
#include <deque>
#include <thread>

#include "content/heroes.h"
#include "content/research.h"
#include "game/march/battle_report.h"
#include "game/new_game.h"
#include "game/save.h"
#include "game/tick.h"
#include "kingdom/kingdom.h"
#include "nav/nav_grid.h"

namespace {

constexpr std::int64_t NOW = 1'800'000'000;
constexpr int PLAYERS = 10'000;

// The lambda freezes a local clock first, so that the shared one can be const.
const GameClock& stopped_clock() {
    static const GameClock clock = [] {
        GameClock stopped;
        stopped.freeze(NOW);
        return stopped;
    }();
    return clock;
}

Kingdom& kingdom() {
    static Kingdom kingdom(7, 1200, 2);
    return kingdom;
}

NavGrid& grid() {
    static NavGrid grid(kingdom());
    return grid;
}

/// A player in the middle of his game: every building, two queues at work, heroes, reports.
void settle(GameState& player) {
    player.settle_on(kingdom(), grid());
    player.home_cell = {600, 300};
    new_game(player, Race::dwarves);
    player.uid = "player";
    for (auto& [key, level] : player.buildings) level = 7;
    // Both queues end 90,000 seconds after NOW, later than the idle benchmark ever gets, so no
    // work is finished while it runs.
    player.build_queue = {{{NOW, NOW + 90'000}, "farm", 8}};
    player.train_queue = {{{NOW, NOW + 90'000}, "barracks", {TroopType::infantry, 2}, 300}};
    for (const ResearchItem& item : data().research.list) player.research[item.id] = 3;
    for (const Hero* const hero : data().race_heroes(Race::dwarves))
        player.heroes[hero->id] = {.level = 21, .experience = 1234.5, .skill = 4, .stars = 3};
    // Newest first and 1000 seconds apart: r0 is from NOW, r39 from 39,000 seconds earlier.
    for (int i = 0; i < 40; ++i)
        player.reports.push_back({.id = Id("r" + std::to_string(i)),
                                  .kind = ReportKind::camp,
                                  .side = ReportSide::attack,
                                  .title = "Победа над лагерем гоблинов",
                                  .time = NOW - i * 1000,
                                  .win = true,
                                  .loss_kind = LossKind::pve,
                                  .light = {{{TroopType::infantry, 1}, 12}, {{TroopType::archer, 2}, 7}}});
}

// Settles a new player on each call, so callers keep it outside their measured loops.
std::string stored_player() {
    GameState player(stopped_clock(), GameState::Mode::deciding);
    settle(player);
    return state_text(player, Form::store);
}

// Takes the bytes of one iteration. The flag makes the library multiply by the iterations and
// divide by the time: 50,000 bytes in 100 microseconds are shown as 500 MB/s.
void set_speed(benchmark::State& state, std::size_t bytes, const char* limit) {
    state.counters["MB/s"] =
        benchmark::Counter(static_cast<double>(bytes) * 1e-6, benchmark::Counter::kIsIterationInvariantRate);
    state.SetLabel(limit);
}

void second_of_idle_players(benchmark::State& state) {
    // Bytes that glibc's malloc has handed out and not got back. The difference before and after
    // filling the deque is shared out among the players.
    const auto used = [] { return static_cast<double>(mallinfo2().uordblks); };
    const double before = used();
    std::deque<GameState> players;
    for (int i = 0; i < PLAYERS; ++i)
        settle(players.emplace_back(stopped_clock(), GameState::Mode::deciding));
    state.counters["KB/player"] = (used() - before) / 1024 / PLAYERS;
    std::int64_t now = NOW;
    // A first tick at NOW, outside the measured time, takes care of whatever a newly settled
    // player still has to catch up on.
    for (GameState& player : players) rules::tick(player, now);
    for (auto _ : state) {
        // Time stops at NOW + 80,000, which is 10,000 seconds before the queues end. Further
        // iterations repeat that second, so the players stay idle however many there are.
        now = now == NOW + 80'000 ? now : now + 1;
        for (GameState& player : players) rules::tick(player, now);
    }
    state.SetLabel("<=0.1ms");
}
BENCHMARK(second_of_idle_players)->Unit(benchmark::kMillisecond);

void write_player(benchmark::State& state) {
    GameState player(stopped_clock(), GameState::Mode::deciding);
    settle(player);
    for (auto _ : state) benchmark::DoNotOptimize(state_text(player, Form::store));
    set_speed(state, stored_player().size(), ">=500MB/s");
}
/// Through a tree, which is made anew each time as it would be for a changed player.
void write_player_baseline(benchmark::State& state) {
    const std::string text = stored_player();
    const boost::json::value player = boost::json::parse(text);
    // The copy of the parsed value stands for building the tree, so both the copy and the writing
    // are measured.
    for (auto _ : state) benchmark::DoNotOptimize(boost::json::serialize(boost::json::value(player)));
    set_speed(state, text.size(), "");
}
BENCHMARK(write_player)->Unit(benchmark::kMicrosecond);
BENCHMARK(write_player_baseline)->Unit(benchmark::kMicrosecond);

void read_player(benchmark::State& state) {
    const std::string text = stored_player();
    // One player is reused, so from the second iteration on the text is applied over a state that
    // is already filled. A true result of apply_state means that the text was refused.
    GameState player(stopped_clock(), GameState::Mode::deciding);
    player.settle_on(kingdom(), grid());
    for (auto _ : state)
        if (apply_state(player, text, Form::store)) state.SkipWithError("refused");
    set_speed(state, text.size(), ">=150MB/s");
}
/// The tree alone, without taking the player out of it.
void read_player_baseline(benchmark::State& state) {
    const std::string text = stored_player();
    for (auto _ : state) benchmark::DoNotOptimize(boost::json::parse(text));
    set_speed(state, text.size(), "");
}
BENCHMARK(read_player)->Unit(benchmark::kMicrosecond);
BENCHMARK(read_player_baseline)->Unit(benchmark::kMicrosecond);

/// An old player's game goes to the disk: what his frame waits for.
void saving_frame(benchmark::State& state) {
    GameState player(stopped_clock());
    new_game(player, Race::dwarves, 7);
    // The same battle of 50 frames is copied into each of the 40 reports, which makes 2000 frames
    // to save.
    BattleReport battle;
    battle.replay.groups_a = battle.replay.groups_b = {{{{TroopType::infantry, 1}}, 400}};
    for (int second = 0; second < 50; ++second)
        battle.replay.frames.push_back(
            {.second = second, .troops_a = 400, .troops_b = 300, .groups_a = {400}});
    for (int i = 0; i < 40; ++i)
        player.reports.push_back({.id = Id("r" + std::to_string(i)), .battle = battle});
    const std::string path = "/tmp/tarvelia_bench_save.json";
    const SaveFile file(path);
    for (auto _ : state) {
        // Only this call is timed. The wait for the writing that it starts falls into the pause,
        // and the next save begins once is_saving has turned false.
        file.start_saving(player);
        state.PauseTiming();
        // Between two saves lie seconds, so that the thread of the last one has long ended.
        do std::this_thread::sleep_for(std::chrono::milliseconds(5));
        while (file.is_saving());
        state.ResumeTiming();
    }
    state.counters["KB"] = static_cast<double>(state_text(player, Form::file).size()) / 1024;
    state.SetLabel("<=4ms");
    // No writing is under way here, because the loop waited for the last save as well.
    for (const char* const end : {"", ".bak"}) std::remove((path + end).c_str());
}
BENCHMARK(saving_frame)->Unit(benchmark::kMillisecond);

// Runs before main, so that the tables are there when the first benchmark settles a player.
[[maybe_unused]] const bool TABLES = (use_data(Data::load("data")), true);

}  // namespace
