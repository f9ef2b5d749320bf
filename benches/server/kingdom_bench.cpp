/*
 * Measures a kingdom of 1600 players at rest: one second of play, a save of every player, and a
 * day played in one step. The benchmarks share one realm, which is built on first use and keeps
 * its clock, so each goes on from the time at which the one before left it. The save goes to a
 * store that keeps nothing but a count of bytes and times the gaps between its own calls.
 */
#include <benchmark/benchmark.h>

#include "base/clock.h"
#include "base/log.h"
#include "game/march/reports.h"
#include "server/keeper.h"

namespace {

constexpr std::int64_t START = 1'800'000'000;
constexpr int PLAYERS = 1600;

/// Takes everything, and knows the longest time in which nobody else had a turn.
class Sink : public Store {
  public:
    double longest = 0;
    std::size_t bytes = 0;

    Task<StoreAnswer> call(std::string_view, std::string payload) override {
        bytes += payload.size();
        rest();
        co_return StoreAnswer{};
    }
    Task<> pause(double) override {
        rest();
        co_return;
    }
    void begin() { longest = 0, since_ = clocks::steady(); }

  private:
    // A call ends one stretch of work and starts the next, so the longest is the widest gap
    // between two calls and not the time of a whole save.
    void rest() {
        const double now = clocks::steady();
        longest = std::max(longest, now - since_);
        since_ = clocks::steady();
    }
    double since_ = 0;
};

/// A report of 4 KB.
Report fight() {
    constexpr std::size_t SIZE = 4000;
    Report report{.kind = ReportKind::camp, .title = "Победа: Гоблинский дозор"};
    BattleReport& battle = report.battle.emplace();
    for (int i = 0; i < 60; ++i)
        battle.replay.frames.push_back({.troops_a = 1000.0 - i, .troops_b = 900.0 - i});
    // Fills up what the text lacks: 1500 bytes get 2500 more. Without the minimum, a text of more
    // than 4000 bytes would make the unsigned difference wrap to a huge size.
    battle.key_moment.resize(SIZE - std::min(SIZE, json::text(report).size()), 'x');
    return report;
}

/// A large kingdom after a day, in which nobody does anything.
Realm& kingdom() {
    static std::unique_ptr<Realm> realm = [] {
        use_data(Data::load("data"));
        logs::set_level(logs::Level::error);
        auto made =
            std::make_unique<Realm>(RealmRecord{.seed = 4217, .map_v = 2, .size = 1200, .created = START},
                                    [](std::size_t size) { return std::string(size, 's'); });
        made->found();
        for (int i = 0; i < PLAYERS; ++i) {
            const Id uid("u" + std::to_string(i));
            GameState* const player =
                made->join(uid, RACE_KEYS[static_cast<std::size_t>(i) % 4], "Правитель");
            if (!player) throw std::runtime_error("the kingdom is full");
            for (std::size_t n = 0; n < rules::MOST_REPORTS; ++n) rules::add_report(*player, fight());
            PlayerRecord::of(*player, "");
        }
        made->begin();
        made->play(START + 3600);
        return made;
    }();
    return *realm;
}

void world_second(benchmark::State& state) {
    Realm& realm = kingdom();
    for (auto _ : state) realm.play(realm.now() + 1);
    state.counters["objects"] = static_cast<double>(realm.home.kingdom.objects.size());
    state.SetLabel("<=0.3ms");
}
BENCHMARK(world_second)->Unit(benchmark::kMillisecond);

void whole_save(benchmark::State& state) {
    Realm& realm = kingdom();
    Sink sink;
    Keeper keeper(sink, {});
    // All players are marked before begin(), so the marking does not count as a gap.
    const auto save_all = [&] {
        for (const GameState* const player : realm.players()) realm.unsaved.add(player->uid);
        sink.begin();
        static_cast<void>(keeper.save(realm).take());
    };
    // One save ahead of the timing. The next begin() sets its longest gap back to zero.
    save_all();
    double longest = 0;
    for (auto _ : state) {
        save_all();
        longest = std::max(longest, sink.longest);
    }
    state.counters["ms_longest"] = longest * 1000;
    state.counters["MB"] = static_cast<double>(sink.bytes) / 1e6;
    state.SetLabel("<=100ms_longest");
}
BENCHMARK(whole_save)->Unit(benchmark::kMillisecond);

/// What a kingdom has to catch up with after a day without its server.
void day_away(benchmark::State& state) {
    Realm& realm = kingdom();
    for (auto _ : state) realm.play(realm.now() + 86400);
    state.SetLabel("<=10s");
}
// One iteration, so the shared realm moves on by a single day.
BENCHMARK(day_away)->Unit(benchmark::kSecond)->Iterations(1);

}  // namespace
