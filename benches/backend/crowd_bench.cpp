/*
 * Measures how a backend holds up beside a crowd: how long a save takes while 500 clients keep
 * asking, and how much memory grows when 1200 chat listeners read nothing. The backend runs in a
 * thread of its own but in this same process, so its memory can be read from here. For the saves,
 * a second thread drives the crowd while the benchmark's thread sends one save after another. Both
 * threads stop through the flag in Elsewhere, and the crowd has to go before the backend it talks
 * to.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <atomic>
#include <fstream>
#include <future>
#include <list>
#include <stdexcept>
#include <thread>
#include <vector>

#include "base/clock.h"
#include "base/files.h"
#include "base/log.h"
#include "stand.h"
#include "tests/wire/raw_peer.h"

namespace {

/// Work in a thread of its own, until its owner goes.
class Elsewhere {
  public:
    // The work gets the flag by reference and must look at it regularly, or the destructor waits
    // forever.
    template <class Work>
    explicit Elsewhere(Work work) : thread_([this, work] { work(ends_); }) {}
    ~Elsewhere() {
        ends_ = true;
        thread_.join();
    }

  private:
    // Declared before the thread, because members are built in this order and the work may read
    // the flag at once.
    std::atomic<bool> ends_ = false;
    std::thread thread_;
};

/// A backend that is busy with nothing but its clients.
struct RunningBackend {
    int port = 0;
    std::string folder, url, http_key, token;
    // Like the fields above, it must stand before the thread, which writes to them as soon as it
    // is built.
    std::promise<void> started;
    Elsewhere thread{[this](const std::atomic<bool>& ends) {
        // The stand lives and dies in this thread. The fields are filled before set_value and not
        // changed afterwards, so others may read them without a lock.
        Stand stand({.connections = 4000});
        port = stand.backend.port();
        folder = stand.folder.path;
        url = stand.url("");
        http_key = stand.http_key;
        token = between(stand.authenticate("hero", true).body, R"("token":")");
        started.set_value();
        while (!ends) stand.wire.wait(0.1);
    }};

    // The thread already runs when this body begins; waiting here means that nobody sees an empty
    // port or token.
    RunningBackend() { started.get_future().wait(); }
};

/// Asks the same again and again, and always has some more requests on their way.
struct BusyPeer : RawPeer {
    using RawPeer::RawPeer;

    /// Answers how many answers have begun to come.
    int ask(std::string_view two_requests) {
        if (!listen()) throw std::runtime_error("hung up on");
        int answers = 0;
        std::size_t seen = 0;
        // An answer is counted when its first line begins, not when it is complete, so no body may
        // contain this text.
        for (auto at = received.find(ANSWER); at != std::string::npos; at = received.find(ANSWER, seen)) {
            seen = at + ANSWER.size();
            ++answers;
        }
        // Keeps at most 8 characters, one less than ANSWER has. If the data ends in "HTTP/1", the
        // rest comes with the next call and the answer is still counted, while a start already
        // counted is cut off and not counted twice.
        const std::size_t beginning = std::min(received.size(), ANSWER.size() - 1);  // perhaps of the next
        received.erase(0, std::max(seen, received.size() - beginning));
        // The first call sends two pairs, which makes 4 waiting. If one answer then comes, 3 are
        // left and another pair makes 5.
        for (waiting -= answers; waiting < AHEAD; waiting += 2)
            if (send(two_requests) != static_cast<ssize_t>(two_requests.size()))
                throw std::runtime_error("not sent");
        return answers;
    }

    static constexpr std::string_view ANSWER = "HTTP/1.1 ";
    static constexpr int AHEAD = 4;
    // Requests sent whose answers have not begun to come.
    int waiting = 0;
};

/// A save of the kingdom while 500 clients ask as much as they can.
void save_beside_500(benchmark::State& state, const RunningBackend& backend, const std::string& requests) {
    constexpr int BUSY = 500;
    std::atomic<int> answers = 0;
    // Declared after the counter it adds to, so the thread is joined before the counter goes.
    const Elsewhere clients([&](const std::atomic<bool>& ends) {
        std::list<BusyPeer> peers;
        for (int i = 0; i < BUSY; ++i) peers.emplace_back(backend.port);
        while (!ends)
            for (BusyPeer& peer : peers) answers += peer.ask(requests);
    });
    while (answers < BUSY * 2 * BusyPeer::AHEAD) std::this_thread::yield();

    // By now the crowd has had 4000 answers, eight per client on average, so the saves meet it in
    // full swing.
    Wire wire;
    const std::string save = R"({"items":[{"uid":"a","state":)" + record() + "}]}";
    // Taken together with the start time, so that answers from before the measurement stay out of
    // the rate.
    const int before = answers;
    const double start = clocks::steady();
    for (auto _ : state) {
        // One save at a time; the long timeout lets a slow one show up as time, not as a failure.
        Task<HttpResult> task =
            http::send(wire, {.method = "POST",
                              .url = backend.url + "/v2/rpc/ks_save?unwrap&http_key=" + backend.http_key,
                              .body = save,
                              .timeout = 120});
        while (!task.done()) wire.wait(1);
        if (task.take().body != R"({"ok":true,"n":1})") return state.SkipWithError("not saved");
    }
    state.counters["answers/s"] = (answers - before) / (clocks::steady() - start);
    // Only a text beside the result; nothing here compares the time with it.
    state.SetLabel("<=250ms");
}

std::string rename(const std::string& token, const std::string& name) {
    const std::string body = R"({"display_name":")" + name + R"("})";
    // Requests follow each other on one connection, so the length must be exact for the next to be
    // found: 22 for the name One. The name goes into the JSON unescaped.
    return "PUT /v2/account HTTP/1.1\r\nHost: x\r\nAuthorization: Bearer " + token +
           "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
}
void save_beside_500_strangers(benchmark::State& state) {
    const RunningBackend backend;
    save_beside_500(state, backend, rename("none", "One") + rename("none", "Another"));
}
void save_beside_500_of_one_account(benchmark::State& state) {
    const RunningBackend backend;
    // Two names in turn, so that requests for the same account keep asking for a change.
    save_beside_500(state, backend, rename(backend.token, "One") + rename(backend.token, "Another"));
}
void save_beside_500_downloads(benchmark::State& state) {
    const RunningBackend backend;
    files::make_folders(backend.folder + "/paint/0a");
    // One megabyte (1048576 bytes), put in place before the crowd starts asking for it.
    files::replace(backend.folder + "/paint/0a/t_1_1.ctex", std::string(1 << 20, 'x'));
    const std::string request = "GET /paint/0a/t_1_1.ctex HTTP/1.1\r\nHost: x\r\n\r\n";
    save_beside_500(state, backend, request + request);
}

/// The most megabytes that this process has had in memory since `forget_peak`.
double peak_memory() {
    // Linux gives the peak in kilobytes behind the word VmHWM: 150000 becomes 150. Without that
    // word the answer is 0.
    std::ifstream file("/proc/self/status");
    double kilobytes = 0;
    for (std::string word; file >> word;)
        if (word == "VmHWM:") file >> kilobytes;
    return kilobytes / 1000;
}
// Linux then sets the peak back to what is in memory now. The stream closes at the end of the
// statement, which is when the 5 is written.
void forget_peak() { std::ofstream("/proc/self/clear_refs") << "5"; }

/// A chat in which 50 talk as fast as they may, while 1200 have joined and read nothing.
void memory_beside_1200_silent_listeners(benchmark::State& state) {
    constexpr int LISTENERS = 1200, TALKERS = 50;
    constexpr double SECONDS = 6;
    const std::string join = R"({"cid":"1","channel_join":{"target":"world","type":1}})";
    const std::string line =
        R"({"cid":"2","channel_message_send":{"channel_id":"1.world","content":"{\"name\":\")" +
        std::string(1000, 'x') + R"(\"}"}})";
    logs::set_level(logs::Level::error);  // they are hung up on in the end
    const RunningBackend backend;
    Wire wire;
    const auto token = [&](int player) {
        Task<HttpResult> task =
            http::send(wire, sign_in(backend.url, "player" + std::to_string(player), true));
        while (!task.done()) wire.wait(1);
        return between(task.take().body, R"("token":")");
    };
    for (auto _ : state) {
        std::list<RawPeer> listeners;
        std::string last;
        for (int i = 0; i < LISTENERS; ++i) {
            // Four listeners share an account, so 1200 of them need only 300 sign-ins.
            if (i % 4 == 0) last = token(i);
            RawPeer& peer = listeners.emplace_back(backend.port);
            peer.send("GET /ws?token=" + last +
                      " HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
                      "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n");
            while (peer.received.empty()) peer.listen();
            // A WebSocket text frame made by hand: kind, length with the mask bit, four bytes of
            // mask, text. One length byte is enough only up to 125; join has 54, which gives 0xB6.
            peer.send(std::string{'\x81', static_cast<char>(0x80 | join.size()), 0, 0, 0, 0} + join);
        }
        std::vector<WebSocket> talkers;
        // Numbers from 1200 on, so that no talker shares an account with a listener.
        for (int i = 0; i < TALKERS; ++i)
            talkers.emplace_back(wire, "ws" + backend.url.substr(4) + "/ws?token=" + token(LISTENERS + i));
        // Connecting the crowd may have needed more memory for a moment; from here only growth
        // during the talk counts.
        forget_peak();
        const double before = peak_memory(), end = clocks::steady() + SECONDS;
        while (clocks::steady() < end) {
            for (WebSocket& talker : talkers) {
                // Sending only when nothing is left over, and dropping what comes in, keeps the
                // talkers' own queues from growing into the measured memory.
                if (talker.unsent() == 0) talker.send(line);
                while (talker.take()) {
                }
            }
            wire.wait(0.01);
        }
        state.counters["MB"] = peak_memory() - before;
        state.SetLabel("<=150MB");
    }
}

}  // namespace

// One iteration already talks for six seconds.
BENCHMARK(memory_beside_1200_silent_listeners)
    ->Unit(benchmark::kSecond)
    ->UseRealTime()
    ->Iterations(1)
    ->Repetitions(1);
// The fixed count keeps the library from calling the function repeatedly to find one, which would
// build backend and crowd anew each time.
BENCHMARK(save_beside_500_strangers)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(20)
    ->Repetitions(1);
BENCHMARK(save_beside_500_downloads)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(20)
    ->Repetitions(1);
BENCHMARK(save_beside_500_of_one_account)
    ->Unit(benchmark::kMillisecond)
    ->UseRealTime()
    ->Iterations(20)
    ->Repetitions(1);
