/*
 * Times a backend at work for its clients: saving and loading 1000 players, signing in, and
 * spreading chat lines to 200 listeners. Requests go through a Stand, and the chat sockets move
 * only while its wire is waited on. The baseline stores the same players straight in a Database,
 * so the difference between the two shows what the way through the server costs. Preparations are
 * kept out of the measured time, and an unexpected answer skips the benchmark.
 */
#include <benchmark/benchmark.h>

#include <filesystem>
#include <vector>

#include "backend/storage.h"
#include "stand.h"

namespace {

// Must be a multiple of IN_BATCH, since the check after each save expects exactly four stored
// players.
constexpr int PLAYERS = 1000;
constexpr int IN_BATCH = 4;  ///< as many as the kingdom server sends at once
constexpr int LISTENERS = 200;

void players_saved_and_loaded(benchmark::State& state) {
    const std::string one = record();
    for (auto _ : state) {
        state.PauseTiming();
        auto stand = std::make_unique<Stand>();
        std::vector<std::string> batches;
        for (int i = 0; i < PLAYERS; ++i) {
            if (i % IN_BATCH == 0) batches.emplace_back(R"({"items":[)");
            // Player 4 opens the second batch without a comma; player 5 follows in the same batch
            // behind one.
            batches.back() +=
                (i % IN_BATCH ? "," : "") + (R"({"uid":")" + std::to_string(i)) + R"(","state":)" + one + "}";
        }
        state.ResumeTiming();

        for (std::string& batch : batches)
            if (stand->rpc("ks_save", std::move(batch += "]}")).body != R"({"ok":true,"n":4})")
                return state.SkipWithError("not saved");
        std::size_t loaded = 0;
        std::string cursor;
        do {
            const std::string page = stand->rpc("ks_load", R"({"cursor":")" + cursor + R"("})").body;
            loaded += page.size();
            // The 10 is the length of the searched text, so the value starts there and runs to the
            // last quote of the page. The cursor must therefore be the last string in the answer;
            // an empty one ends the loading.
            const auto at = page.rfind(R"("cursor":")") + 10;
            cursor = page.substr(at, page.rfind('"') - at);
        } while (!cursor.empty());
        // Pages are counted with the JSON around the records, so this is a lower bound, not an
        // exact size.
        if (loaded < PLAYERS * RECORD) return state.SkipWithError("not loaded");

        state.PauseTiming();
        stand.reset();
        state.ResumeTiming();
    }
}

// The same records and transactions, without network and JSON.
void players_saved_and_loaded_baseline(benchmark::State& state) {
    const std::string one = record();
    for (auto _ : state) {
        state.PauseTiming();
        const TemporaryFolder folder;
        auto database = std::make_unique<Database>(folder.path + "/db");
        state.ResumeTiming();
        for (int i = 0; i < PLAYERS; i += IN_BATCH) {
            Transaction change(*database, Database::Safety::now);
            for (int k = 0; k < IN_BATCH; ++k)
                database->change("INSERT INTO players(uid, state) VALUES(?, ?)", std::to_string(i + k), one);
            change.commit();
        }
        std::size_t loaded = 0;
        {
            // This scope ends the query before the database is reset below.
            Rows players = database->ask("SELECT state FROM players ORDER BY number");
            while (players.next()) loaded += players.text(0).size();
        }
        // The sum is used nowhere else, so without this the compiler might drop the work behind
        // it.
        benchmark::DoNotOptimize(loaded);
        state.PauseTiming();
        database.reset();
        state.ResumeTiming();
    }
}

void sign_ins(benchmark::State& state) {
    constexpr int AT_ONCE = 8;
    Stand stand({}, AccountRules{}.password_cost);
    // The accounts are made before the clock runs, so the loop can sign in to them again and
    // again.
    for (int i = 0; i < AT_ONCE; ++i) stand.authenticate("hero" + std::to_string(i), true);
    for (auto _ : state) {
        std::vector<Task<HttpResult>> tasks;
        for (int i = 0; i < AT_ONCE; ++i)
            tasks.push_back(
                http::send(stand.wire, sign_in(stand.url(""), "hero" + std::to_string(i), false)));
        for (auto& task : tasks)
            if (stand.run(std::move(task)).status != 200) return state.SkipWithError("not signed in");
    }
    // Ten rounds of eight in two seconds would show as 40.
    state.counters["/s"] =
        benchmark::Counter(static_cast<double>(state.iterations()) * AT_ONCE, benchmark::Counter::kIsRate);
}

void chat_lines_to_200(benchmark::State& state) {
    Stand stand;
    std::vector<WebSocket> listeners;
    for (int i = 0; i < LISTENERS; ++i) {
        const std::string token =
            between(stand.authenticate("hero" + std::to_string(i), true).body, R"("token":")");
        listeners.emplace_back(stand.wire, "ws" + stand.url("/ws?token=" + token).substr(4));
        // Good only within this round: the next emplace_back may move the sockets.
        WebSocket& socket = listeners.back();
        while (socket.state() == WebSocket::State::connecting) stand.wire.wait(1);
        socket.send(R"({"cid":"1","channel_join":{"target":"world","type":1}})");
        while (!socket.take()) stand.wire.wait(1);
    }
    const std::string line =
        R"({"cid":"2","channel_message_send":{"channel_id":"1.world","content":"{\"text\":\"Привет всем\"}"}})";
    std::size_t sender = 0;
    for (auto _ : state) {
        // Listeners take turns at talking, beginning with the second.
        listeners[++sender % listeners.size()].send(line);
        int heard = -1;  // the sender also hears that it was sent
        while (heard < LISTENERS) {
            stand.wire.wait(1);
            for (WebSocket& socket : listeners)
                while (socket.take()) ++heard;
        }
    }
    state.counters["lines/s"] =
        benchmark::Counter(static_cast<double>(state.iterations()), benchmark::Counter::kIsRate);
}

}  // namespace

BENCHMARK(players_saved_and_loaded)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(1)
    ->Repetitions(3);
BENCHMARK(players_saved_and_loaded_baseline)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(1)
    ->Repetitions(3);
// With real time, waiting on the wire counts too, also in the rate per second.
BENCHMARK(sign_ins)->Unit(benchmark::kMillisecond)->UseRealTime();
BENCHMARK(chat_lines_to_200)->Unit(benchmark::kMillisecond)->UseRealTime();
