#include <benchmark/benchmark.h>

#include "base/log.h"
#include "content/data.h"
#include "tests/server/phone.h"

namespace {

/// A player's phone in a kingdom, both in this program.
struct Line {
    const bool has_data = (use_data(Data::load("data")), true);
    OpenKingdom kingdom{{.pace = 0}};
    Phone phone{kingdom, "anna"};

    /// Sends something, and waits for as many messages.
    template <class Message>
    void exchange(const Message& message, int answers) {
        phone.send(message);
        while (answers > 0) {
            kingdom.wire.poll();
            kingdom.gate.tell();
            while (phone.socket.take()) --answers;
        }
    }
};

/// The whole way of a call: from its text over the network to the answer and the player's new state.
void call(benchmark::State& state) {
    logs::set_level(logs::Level::error);
    Line line;
    int seq = 0;
    for (auto _ : state) line.exchange(CallMessage{++seq, "collect_all", json::Raw{"[]"}}, 2);
    state.SetLabel("<=50us");
}

/// What of that is the network's, with both its ends.
void call_baseline(benchmark::State& state) {
    logs::set_level(logs::Level::error);
    Line line;
    for (auto _ : state) line.exchange(PingMessage{1}, 1);
}

}  // namespace

BENCHMARK(call)->Unit(benchmark::kMicrosecond);
BENCHMARK(call_baseline)->Unit(benchmark::kMicrosecond);
