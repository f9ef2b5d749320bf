/*
 * Measures what the arena and the gifts of alliances cost: a quiet second of their service, one
 * view of the arena, the end of its week, and the size of what is stored. Requests go through text
 * as they would from a client: ask() writes the arguments, finds the offer that answers them, runs
 * it and reads the answer back. The first three benchmarks share a realm of 1600 players who have
 * fought, and their order matters, because the third plays it to the end of the week. The last
 * builds a smaller kingdom of its own.
 */
#include <benchmark/benchmark.h>

#include "base/format.h"
#include "base/log.h"
#include "content/data.h"
#include "game/march/reports.h"
#include "server/answers.h"
#include "server/services/meetings.h"
#include "staging/town.h"

namespace {

/// An hour before the arena's week ends.
constexpr std::int64_t START = 1'800'230'400 - 3600;

/// A kingdom with alliances of 50, and whoever its players ask.
struct Allies {
    // On the heap, so the realm keeps its address when large() hands an Allies on by value.
    std::unique_ptr<Realm> realm;
    Answers answers;

    explicit Allies(int players) {
        use_data(Data::load("data"));
        logs::set_level(logs::Level::off);
        realm = std::make_unique<Realm>(RealmRecord{.seed = 4217, .map_v = 2, .size = 1200, .created = START},
                                        [](std::size_t size) { return std::string(size, 's'); });
        let_players_meet(*realm);
        // ask() looks up its handlers among these offers, so they have to be there before the
        // first player asks.
        for (const auto& service : realm->services()) service->offer(answers);
        realm->found();
        realm->begin();
        for (int i = 0; i < players; ++i) {
            const auto place = static_cast<std::size_t>(i);
            const Id uid(text::filled("b0b0b0b0-0000-4000-8000-%012d", i));  // as long as real ones
            GameState* const player = realm->join(uid, RACE_KEYS[place % 4], "Правитель");
            if (!player) throw std::runtime_error("the kingdom is full");
            staging::grow(*player);
            player->alliance = Id("al" + std::to_string(i / 50));
            player->touch();
        }
        realm->play(START + 5);
    }

    // The argument types come from the request alone, since type_identity_t keeps the values out
    // of the deduction. That is why fight() can pass bare braces.
    template <class Answer, class... Args>
    Answer ask(GameState& player, const Request<Answer(Args...)>& request,
               std::type_identity_t<Args>... args) {
        const std::string text = request.arguments_text({std::move(args)...});
        return request.answer(*answers.find(request.method, text)->run(player, text).take());
    }

    /// Everybody fights those whom the arena shows him.
    void fight() {
        for (GameState* const player : realm->players()) {
            const ArenaView view = ask(*player, request::arena);
            // The view is asked for once, and its opponents are taken in turn: five tries go to 0,
            // 1, 2, 0, 1. It needs three opponents wherever there are three tries or more.
            for (int i = 0; i < view.tries; ++i)
                ask(*player, request::arena_fight, view.opponents[static_cast<std::size_t>(i) % 3].uid, {});
        }
    }
    /// Everybody wins great battles, and takes all that others have won.
    void share_gifts() {
        constexpr int BATTLES = 5;
        for (GameState* const player : realm->players())
            for (int i = 0; i < BATTLES; ++i)
                rules::add_report(*player, {.kind = ReportKind::boss,
                                            .time = realm->now() + i,
                                            .win = true,
                                            .target = "Склеп нежити",
                                            .target_id = player->uid});
        // Everybody has won before anybody asks, so the first player can also find the gifts that
        // come from the last one's battles.
        realm->play(realm->now() + 1);
        for (GameState* const player : realm->players())
            for (const auto& gift : ask(*player, request::alliance_life).gifts)
                ask(*player, request::open_gift, gift.id);
    }

    // Relies on the realm having a service with this key.
    Service& social() const {
        const auto is_it = [](const auto& service) { return service->key() == "social"; };
        return **std::ranges::find_if(realm->services(), is_it);
    }
};

Allies& large() {
    static Allies allies = [] {
        Allies made(1600);
        made.fight();
        return made;
    }();
    return allies;
}

/// What the arena and the life of alliances add to a second in which nothing is new.
void social_second(benchmark::State& state) {
    Service& social = large().social();
    // Every round gets the same second, and the realm itself is not played, so nothing new can
    // come up between rounds.
    const std::int64_t next = large().realm->now() + 1;
    for (auto _ : state) social.second(next);
    state.SetLabel("<=0.3ms");
}

void arena_view(benchmark::State& state) {
    Allies& allies = large();
    GameState& player = *allies.realm->players()[800];
    // The text and the offer are got once, before the loop, so only the handler and its answer are
    // timed.
    const std::string text = request::arena.arguments_text({});
    const Answers::Offer& offer = *allies.answers.find("social", text);
    for (auto _ : state) benchmark::DoNotOptimize(offer.run(player, text).take());
    state.SetLabel("<=2ms");
}

/// It ends for players who have all fought.
void arena_week_ends(benchmark::State& state) {
    Realm& realm = *large().realm;
    // Stops one second before the week ends, which leaves the step across the end as the only one
    // that is timed.
    realm.play(START + 3599);
    for (auto _ : state) realm.play(START + 3600);
    state.SetLabel("<=500ms");
}

/// What a kingdom of 300 players stores of it. After some days it is as much as after a month.
void social_stored(benchmark::State& state) {
    constexpr int DAYS = 3;
    std::size_t bytes = 0;
    for (auto _ : state) {
        // A new kingdom for each round, so its building is part of the time.
        Allies allies(300);
        for (int day = 1; day <= DAYS; ++day) {
            allies.fight();
            allies.realm->play(START + day * DAY_S);
        }
        allies.share_gifts();
        bytes = allies.social().stored().text.size();
    }
    state.counters["MB"] = static_cast<double>(bytes) / 1e6;
    state.SetLabel("<=8MB");
}

}  // namespace

BENCHMARK(social_second)->Unit(benchmark::kMillisecond);
BENCHMARK(arena_view)->Unit(benchmark::kMillisecond);
// Once only: the shared realm passes the end of this week a single time, and another round would
// find its clock already there.
BENCHMARK(arena_week_ends)->Unit(benchmark::kMillisecond)->Iterations(1)->Repetitions(1);
BENCHMARK(social_stored)->Unit(benchmark::kSecond)->Iterations(1)->Repetitions(1);
