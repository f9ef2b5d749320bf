#pragma once

#include <poll.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>

#include "backend/backend.h"
#include "base/log.h"
#include "server/program.h"
#include "tests/server/carrier.h"

/// A process that can be killed. It tells its parent whole numbers.
class Victim {
  public:
    using Tell = std::function<void(std::int64_t number)>;

    /// `work` answers the exit status.
    explicit Victim(const std::function<int(const Tell& tell)>& work) {
        int ends[2];
        if (pipe(ends) != 0) throw std::runtime_error("no pipe");
        process_ = fork();
        if (process_ == 0) {
            close(ends[0]);
            logs::set_level(logs::Level::off);
            const auto tell = [&](std::int64_t number) {
                if (write(ends[1], &number, sizeof number) != sizeof number) _exit(1);
            };
            try {
                _exit(work(tell));
            } catch (const std::exception&) {
                _exit(1);  // nothing of the test itself may go on here
            }
        }
        close(ends[1]);
        news_ = ends[0];
    }
    Victim(Victim&& other) noexcept
        : process_(std::exchange(other.process_, 0)), news_(std::exchange(other.news_, -1)) {}
    Victim& operator=(Victim&& other) noexcept {
        kill();
        process_ = std::exchange(other.process_, 0);
        news_ = std::exchange(other.news_, -1);
        return *this;
    }
    ~Victim() { kill(); }

    /// The next number, or -1 when it has ended or says nothing for long.
    std::int64_t next() const {
        constexpr int PATIENCE = 20'000;
        pollfd waiting{.fd = news_, .events = POLLIN, .revents = 0};
        std::int64_t number = -1;
        const bool came =
            ::poll(&waiting, 1, PATIENCE) == 1 && read(news_, &number, sizeof number) == sizeof number;
        return came ? number : -1;
    }
    void kill() {
        if (process_ > 0) ::kill(process_, SIGKILL);
        wait();
    }
    /// Its exit status.
    int wait() {
        int status = 0;
        if (process_ > 0) waitpid(std::exchange(process_, 0), &status, 0);
        if (news_ >= 0) close(std::exchange(news_, -1));
        return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

  private:
    pid_t process_ = 0;
    int news_ = -1;
};

inline Victim backend(const std::string& folder, int port) {
    return Victim([=](const Victim::Tell& tell) {
        Wire wire;
        const Backend backend(wire, {.folder = folder, .server = {.port = port}});
        tell(backend.port());
        for (;;) wire.wait(1);
        return 0;
    });
}

inline constexpr std::int64_t START = 1'800'000'000;

inline ServerSettings settings(const std::string& folder, std::int64_t port) {
    ServerSettings settings;
    settings.storage = {.url = "http://127.0.0.1:" + std::to_string(port),
                        .key = Keys::of_folder(folder).http};
    settings.kingdom = {.map_v = 2, .size = 240, .is_stand = true};
    settings.gate.port = settings.gate.status_port = 0;
    return settings;
}

/// A kingdom that lives fast and saves without pause. It tells the second at which it begins, the side of its
/// map and each generation that is saved; or that something is missing.
inline Victim kingdom(const ServerSettings& settings) {
    return Victim([=](const Victim::Tell& tell) {
        Wire wire;
        RpcStore store(wire, settings.storage);
        Keeper keeper(store, settings.kingdom);
        const Carrier* carrier = nullptr;
        auto loading = keeper.load(START, [&](Realm& made) { carrier = &made.add_service<Carrier>(); });
        while (!loading.done()) wire.wait(1);
        const std::unique_ptr<Realm> realm = loading.take();
        if (const std::string fault = carrier->fault(); !fault.empty()) {
            std::fprintf(stderr, "%s\n", fault.c_str());
            return 1;
        }
        tell(realm->now());
        tell(realm->home.kingdom.size());
        Task<bool> save;
        for (std::int64_t told = keeper.stat.generation;;) {
            realm->play(realm->now() + 1);
            const std::size_t count = realm->players().size();
            if (count < 3 || realm->now() % 50 == 0)
                if (GameState* const player =
                        realm->join(Id("u" + std::to_string(count)), Race::elves, "Правитель"))
                    Carrier::equip(*player);
            if (keeper.stat.generation > told) tell(told = keeper.stat.generation);
            if (save.done()) save = keeper.save(*realm);
            wire.wait(0.001);
        }
    });
}
