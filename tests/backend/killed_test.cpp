#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "backend/storage.h"
#include "base/clock.h"
#include "base/random.h"
#include "stand.h"

namespace {

/// A backend in a process of its own, which can be killed.
struct Victim {
    int port = 0;
    pid_t process = 0;

    explicit Victim(const std::string& folder) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        process = fork();
        if (process == 0) {
            Wire wire;
            const Backend backend(wire, {.folder = folder});
            const int own_port = backend.port();
            if (write(ends[1], &own_port, sizeof own_port) != sizeof own_port) _exit(1);
            for (;;) wire.wait(1);
        }
        close(ends[1]);
        if (read(ends[0], &port, sizeof port) != sizeof port) port = 0;
        close(ends[0]);
    }

    void kill() {
        if (process) ::kill(process, SIGKILL);
        waitpid(std::exchange(process, 0), nullptr, 0);
    }
    ~Victim() {
        if (process) kill();
    }
};

struct Saved {
    struct Item {
        json::Raw state;
        static constexpr Fields fields{field("state", &Item::state)};
    };
    std::vector<Item> items;
    json::Raw world;
    OrderedMap<std::string, json::Raw> wparts;
    std::string cursor;
    static constexpr Fields fields{field("items", &Saved::items), field("world", &Saved::world),
                                   field("wparts", &Saved::wparts), field("cursor", &Saved::cursor)};
};

/// A call whose every record is the same text, long enough to take a while.
std::string save_call(int number) {
    const std::string value = "\"" + std::to_string(number) + ":" + std::string(100'000, 'x') + "\"";
    std::string players;
    for (const char* const uid : {"a", "b", "c"})
        players +=
            std::string(players.empty() ? "" : ",") + R"({"uid":")" + uid + R"(","state":)" + value + "}";
    return R"({"items":[)" + players + R"(],"wparts":[{"key":"part","value":)" + value + R"(}],"world":)" +
           value + "}";
}

/// The number of the call that is kept; -1 when records of several are.
int kept_call(const std::string& folder) {
    Database database(folder + "/backend.db");
    const auto saved = parsed<Saved>(Storage(database).load(""));
    if (saved.items.empty()) return saved.world.text == "null" && saved.wparts.empty() ? 0 : -1;
    if (saved.items.size() != 3 || saved.wparts.size() != 1) return -1;
    for (const Saved::Item& item : saved.items)
        if (item.state != saved.world || saved.wparts.begin()->second != saved.world) return -1;
    return std::stoi(saved.world.text.substr(1));
}

}  // namespace

TEST(Backend, keeps_the_last_answered_call_when_it_is_killed) {
    const TemporaryFolder folder;
    Random chance(1);
    int sent = 0, cut_off = 0;
    for (int round = 0; round < 8; ++round) {
        Victim victim(folder.path);
        ASSERT_NE(victim.port, 0);
        const std::string url = "http://127.0.0.1:" + std::to_string(victim.port) +
                                "/v2/rpc/ks_save?unwrap&http_key=" + Keys::of_folder(folder.path).http;
        int answered = 0;
        double end = clocks::steady() + 10;
        {
            Wire wire;
            while (clocks::steady() < end) {
                Task<HttpResult> call =
                    http::send(wire, {.method = "POST", .url = url, .body = save_call(++sent)});
                while (!call.done() && clocks::steady() < end) wire.wait(0.0005);
                if (!call.done()) break;
                const HttpResult result = call.take();
                ASSERT_EQ(result.body, R"({"ok":true,"n":5})") << result.failure;
                if (answered == 0) end = clocks::steady() + chance.real(0, 0.03);
                answered = sent;
            }
        }
        victim.kill();
        const int kept = kept_call(folder.path);
        ASSERT_GE(kept, answered) << "an answered call was lost, or half of one was kept";
        ASSERT_LE(kept, sent);
        cut_off += answered < sent;
    }
    EXPECT_GT(cut_off, 0) << "no call was under way at the end";
}
