#include <fcntl.h>
#include <fmt/core.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <charconv>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <list>

#include "backend/backend.h"
#include "base/clock.h"
#include "base/log.h"
#include "content/data.h"
#include "game/city/actions.h"
#include "game/march/actions.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "protocol/messages.h"
#include "server/last_words.h"
#include "server/program.h"
#include "server/services/meetings.h"
#include "wire/session_token.h"
#include "wire/web_socket.h"

// Fills a kingdom with players, and prints what that costs. Backend and kingdom run in processes of their
// own.

namespace {

constexpr const char* USAGE = R"(usage: crowd PLAYERS PLAYING SECONDS

So many players of all peoples enter a new kingdom at once, and form alliances of 50. PLAYING of them call every
5 seconds and send an army a minute, and one floods the kingdom with calls; the others look on.
)";
constexpr int CALL_EVERY = 5, MARCH_EVERY = 60;  ///< seconds
constexpr double SETTLING = 20;       ///< seconds before it counts: a new kingdom gets to know its map
constexpr double RETRY_PAUSE = 3;     ///< seconds until a phone tries again
constexpr std::size_t ALLIANCE = 50;  ///< members
constexpr int REPORTS = 40, REPORT_BYTES = 4000;  ///< as after a day

// What runs beside this program.

/// Work in a process of its own, which ends when it is told to or with its owner. It shares the memory that
/// its owner had when it was made, so one that is measured is made early, and waits until it shall begin.
class Child {
  public:
    template <class Work>
    Child(const char* name, Work work) : name_(name) {
        std::array<int, 2> line{};
        if (::pipe2(line.data(), O_CLOEXEC) != 0) throw std::runtime_error("no pipe");
        process_ = ::fork();
        ::close(line[process_ == 0 ? 1 : 0]);
        word_ = line[1];
        if (process_ != 0) return;
        ::prctl(PR_SET_PDEATHSIG, SIGTERM);
        int status = 1;
        char word = 0;
        if (::read(line[0], &word, 1) != 1) std::_Exit(0);
        try {
            status = work();
        } catch (const std::exception& error) {
            logs::error("{}", error.what());
        }
        std::_Exit(status);
    }
    ~Child() {
        stop();
        ::close(word_);
    }
    Child(const Child&) = delete;
    Child& operator=(const Child&) = delete;

    void begin() const {
        if (::write(word_, "", 1) != 1) throw std::runtime_error(fmt::format("the {} does not begin", name_));
    }

    /// Throws when it has ended though nobody told it to.
    void check() {
        int status = 0;
        if (process_ <= 0 || ::waitpid(process_, &status, WNOHANG) == 0) return;
        process_ = 0;
        throw std::runtime_error(fmt::format("the {} has ended by itself: {}", name_, reason(status)));
    }

    /// Tells it to end. Answers what went wrong then; "" when all is well.
    std::string stop() {
        if (process_ <= 0) return "";
        int status = 0;
        ::kill(process_, SIGTERM);
        ::waitpid(std::exchange(process_, 0), &status, 0);
        return status == 0 ? "" : reason(status);
    }

    /// Seconds that a processor has worked for it.
    double worked() const {
        std::ifstream file(fmt::format("/proc/{}/stat", process_));
        std::string word;
        double ticks = 0;
        for (int i = 1; i <= 15 && file >> word; ++i)
            if (i >= 14) ticks += std::strtod(word.c_str(), nullptr);
        return ticks / static_cast<double>(::sysconf(_SC_CLK_TCK));
    }
    /// The most megabytes that it has had in memory.
    double memory() const {
        std::ifstream file(fmt::format("/proc/{}/status", process_));
        double kilobytes = 0;
        for (std::string word; file >> word;)
            if (word == "VmHWM:") file >> kilobytes;
        return kilobytes / 1000;
    }

  private:
    static std::string reason(int status) {
        return WIFSIGNALED(status) ? fmt::format("killed by signal {}", WTERMSIG(status))
                                   : fmt::format("exit status {}", WEXITSTATUS(status));
    }

    const char* const name_;
    pid_t process_ = 0;
    int word_ = -1;  ///< tells it to begin
};

volatile std::sig_atomic_t told_to_stop = 0;
void stop_when_told() {
    std::signal(SIGTERM, [](int) { told_to_stop = 1; });
}

int run_backend(const std::string& folder, int port) {
    stop_when_told();
    Wire wire;
    const Backend backend(wire, {.folder = folder, .server = {.port = port}});
    while (!told_to_stop) wire.wait(0.1);
    return 0;
}

void wait_for(Child& server, int port) {
    Wire wire;
    for (HttpResult answer; answer.status == 0;) {
        Task<HttpResult> asked = http::send(wire, {.url = fmt::format("http://127.0.0.1:{}/", port)});
        while (!asked.done()) wire.wait(0.1);
        answer = asked.take();
        server.check();  // another one may have the port
    }
}

int run_kingdom(const Keys& keys, int backend_port, int port) {
    stop_when_told();
    tell_last_words();
    const std::string backend = fmt::format("http://127.0.0.1:{}", backend_port), own = std::to_string(port);
    const std::vector<std::pair<std::string_view, std::string>> environment{
        {"HTTP_KEY", keys.http}, {"SESSION_KEY", keys.session}, {"NAKAMA_URL", backend},
        {"DALVORN_PORT", own},   {"DALVORN_TEST", "1"},         {"DALVORN_MAPV", "2"},
        {"DALVORN_SIZE", "1200"}};
    const auto value = [&](const char* name) -> const char* {
        for (const auto& [key, text] : environment)
            if (key == name) return text.c_str();
        return nullptr;
    };
    return run_server(
        ServerSettings::read(value, clocks::device()),
        [] { return std::string(told_to_stop ? "SIGTERM" : ""); }, let_players_meet);
}

// The players.

struct Player {
    std::string uid, token;
    Race race = Race::none;
    std::size_t alliance = 0;
    std::optional<WebSocket> socket;
    Task<> task;
    bool plays = false, floods = false;
    bool has_world = false;
    bool has_forest = false;  ///< for good, as a phone that keeps it
    std::size_t bytes = 0;    ///< that have come

    int seq = 0;
    double called_at = 0;  ///< when the call that waits for its answer was made; 0: none
    double next_call = 0, next_march = 0;
    std::vector<MapObject> camps;
    SaveState state;
};

class Crowd {
  public:
    Crowd(std::size_t count, std::size_t playing, std::string session_key, int port)
        : url_("ws://127.0.0.1:" + std::to_string(port)) {
        const auto now = static_cast<std::int64_t>(clocks::device());
        const std::size_t alliances = (count + ALLIANCE - 1) / ALLIANCE;
        for (std::size_t i = 0; i < count; ++i) {
            Player& player = players_.emplace_back();
            player.uid = fmt::format("{:08x}-0000-4000-8000-{:012x}", i * 2654435761u % 0xffffffffu, i);
            player.token =
                session_token::sign({.uid = player.uid, .iat = now, .exp = now + 86400}, session_key);
            player.alliance = i % alliances;
            player.race = RACE_KEYS.at(i / alliances % RACE_KEYS.size());
            player.plays = i < playing;
        }
    }

    /// Answers how many seconds that took.
    double enter(Child& kingdom) {
        const double start = clocks::steady();
        kingdom_ = &kingdom;
        for (Player& player : players_) {
            player.has_world = false;
            player.called_at = 0;
            player.seq = 0;
            player.task = live(player);
        }
        run([&] { return std::ranges::all_of(players_, &Player::has_world); });
        return clocks::steady() - start;
    }
    void leave() {
        for (Player& player : players_) {
            player.task.end();
            player.socket.reset();
        }
    }

    /// Gives everybody what he would have after some time.
    void grow() {
        for (Player& player : players_) {
            test(player, fmt::format(R"(["alliance","al{0}","A{0}"])", player.alliance));
            test(player, fmt::format(R"(["reports",{},{}])", REPORTS, REPORT_BYTES));
            if (player.plays) test(player, R"(["troops",{"infantry:1":100000}])");
        }
        run([&] { return std::ranges::all_of(players_, [](const Player& p) { return p.called_at == 0; }); });
    }

    void play(double seconds) {
        const double start = clocks::steady();
        int n = 0;
        for (Player& player : players_) {
            player.bytes = 0;
            player.next_call = start + CALL_EVERY * (n % 100) / 100.0;
            player.next_march = start + MARCH_EVERY * (n++ % 97) / 97.0;
        }
        answers_.clear();
        players_.back().floods = true;
        run(
            [&] {
                const double now = clocks::steady();
                for (Player& player : players_) act(player, now);
                return now > start + seconds;
            },
            seconds);
        players_.back().floods = false;
    }

    /// Seconds within which so large a share of the calls was answered.
    double answered_within(double share) {
        if (answers_.empty()) return 0;
        std::ranges::sort(answers_);
        return answers_[static_cast<std::size_t>(share * static_cast<double>(answers_.size() - 1))];
    }
    std::size_t calls() const { return answers_.size(); }
    int marches() const { return marches_; }
    /// Calls for which the kingdom had no time.
    int refused() const { return refused_; }
    /// Bytes that reached one who only looks on.
    double seen() const {
        double bytes = 0, count = 0;
        for (const Player& player : players_)
            if (!player.plays && !player.floods && &player != &players_.back())
                bytes += static_cast<double>(player.bytes), ++count;
        return bytes / std::max(1.0, count);
    }

  private:
    /// Until it is done, which may take some time after those seconds.
    template <class Done>
    void run(Done done, double seconds = 0) {
        constexpr double PATIENCE = 600;
        for (const double end = clocks::steady() + seconds + PATIENCE; !done();) {
            if (clocks::steady() > end) throw std::runtime_error("the kingdom doesn't answer");
            kingdom_->check();
            wire_.wait(0.005);
        }
    }

    Task<> live(Player& player) {
        constexpr WebSocketLimits LIMITS{.inbound = 8 << 20};
        for (;;) {
            player.socket.emplace(wire_, url_, LIMITS);
            while (player.socket->state() == WebSocket::State::connecting) co_await player.socket->news();
            player.socket->send(message_text(AuthMessage{.token = player.token,
                                                         .protocol = PROTOCOL_VERSION,
                                                         .version = "1.36",
                                                         .build = CLIENT_BUILD,
                                                         .forest = player.has_forest ? forest_ : "",
                                                         .race = std::string(name_of(player.race)),
                                                         .others_parts = true,
                                                         .takes_changes = true}));
            while (player.socket->state() == WebSocket::State::open) {
                while (const auto text = player.socket->take()) hear(player, *text);
                co_await player.socket->news();
            }
            co_await wire_.pause(RETRY_PAUSE);  // the kingdom is still starting
        }
    }

    void hear(Player& player, const std::string& text) {
        player.bytes += text.size();
        const std::string_view kind = message_kind(text);
        if (kind == WorldMessage::KIND) {
            player.has_world = player.has_forest = true;
            if (forest_.empty()) forest_ = forest_of(text);
            if (player.plays) look_around(player, text);
        } else if (kind == StateMessage::KIND && player.plays && player.state.race == Race::none) {
            StateMessage message;
            if (!json::parse(text, message, {.form = Form::wire}))
                static_cast<void>(message.state.read(player.state));
        } else if (kind == AckMessage::KIND || kind == RequestAckMessage::KIND) {
            if (player.called_at > 0 && !player.floods) {
                answers_.push_back(clocks::steady() - player.called_at);
                refused_ += text.find(Reply::TOO_OFTEN) != text.npos;
            }
            player.called_at = 0;
        }
    }

    /// Its signature.
    static std::string forest_of(const std::string& text) {
        WorldMessage world;
        FieldMaskPack forest;
        if (json::parse(text, world, {.form = Form::wire}) || !world.forest_data) return "";
        if (world.forest_data->read(forest)) return "";
        return forest.digest + ':' + forest.reach_digest;
    }

    static void look_around(Player& player, const std::string& text) {
        WorldMessage world;
        if (json::parse(text, world, {.form = Form::wire})) return;
        if (world.objects.read(player.camps)) return;
        Vec2 home;
        for (const MapObject& object : player.camps)
            if (object.uid == Id(player.uid)) home = object.at();
        std::erase_if(player.camps, [](const MapObject& object) { return object.kind != ObjectKind::camp; });
        std::ranges::sort(player.camps, {}, [&](const MapObject& camp) { return camp.at().distance(home); });
    }

    void call(Player& player, std::string_view method, std::string arguments) {
        player.called_at = clocks::steady();
        CallMessage message;
        message.seq = ++player.seq;
        message.method = method;
        message.arguments = {std::move(arguments)};
        player.socket->send(message_text(message));
    }
    static void test(Player& player, std::string command) {
        player.called_at = clocks::steady();
        RequestMessage message;
        message.seq = ++player.seq;
        message.method = "debug";
        message.arguments = {std::move(command)};
        player.socket->send(message_text(message));
    }

    void act(Player& player, double now) {
        if (player.floods) {
            for (int i = 0; i < 10; ++i) call(player, action::start_upgrade.name, R"(["farm"])");
        } else if (player.plays && player.called_at == 0 && now >= player.next_march) {
            player.next_march += MARCH_EVERY;
            send_army(player);
        } else if (player.plays && player.called_at == 0 && now >= player.next_call) {
            player.next_call += CALL_EVERY;
            constexpr std::array CALLS{std::pair{action::collect_all.name, "[]"},
                                       std::pair{action::start_upgrade.name, R"(["farm"])"},
                                       std::pair{action::start_train.name, R"(["infantry",1,5])"}};
            const auto& [method, arguments] = CALLS[static_cast<std::size_t>(player.seq) % CALLS.size()];
            call(player, method, arguments);
        }
    }

    /// Each camp once, the nearest first.
    void send_army(Player& player) {
        if (player.camps.empty() || player.state.heroes.empty()) return;
        const Id target = player.camps.front().id;
        player.camps.erase(player.camps.begin());
        ++marches_;
        call(player, action::send_march.name,
             fmt::format(R"(["{}",{{"infantry:1":150}},"{}","attack"])", target.text(),
                         player.state.heroes.begin()->first.text()));
    }

    Wire wire_;
    Child* kingdom_ = nullptr;  ///< in which they are
    const std::string url_;
    std::list<Player> players_;
    std::string forest_;
    std::vector<double> answers_;
    int marches_ = 0, refused_ = 0;
};

void print(const char* what, double value, const char* unit, double limit) {
    fmt::print("{:<58}{:>9.1f} {:<10}{:>7.0f}{}\n", what, value, unit, limit, value > limit ? "  over" : "");
}

void measure(std::size_t count, std::size_t playing, double seconds) {
    constexpr int BACKEND_PORT = 17350, PORT = 17360;
    const std::string folder = std::filesystem::temp_directory_path() / fmt::format("crowd-{}", ::getpid());
    struct Folder {
        const std::string& path;
        ~Folder() { std::filesystem::remove_all(path); }
    } const removed{folder};
    std::filesystem::create_directories(folder);
    const Keys keys = Keys::of_folder(folder);
    Child backend("backend", [&] { return run_backend(folder, BACKEND_PORT); });
    backend.begin();
    wait_for(backend, BACKEND_PORT);
    const auto run = [&] { return run_kingdom(keys, BACKEND_PORT, PORT); };
    Child kingdom("kingdom", run), restarted("restarted kingdom", run);
    kingdom.begin();
    Crowd crowd(count, playing, keys.session, PORT);

    fmt::print("{:<58}{:>9} {:<10}{:>7}\n",
               fmt::format("{} players, {} playing, {} s", count, playing, seconds), "", "", "limit");
    fmt::print("all have entered a new kingdom within {:.1f} s\n", crowd.enter(kingdom));
    crowd.grow();
    crowd.play(SETTLING);
    const double before = kingdom.worked();
    crowd.play(seconds);
    const double worked = kingdom.worked() - before;
    print("99 of 100 calls are answered within", crowd.answered_within(0.99) * 1000, "ms", 50);
    print("calls refused for coming too often", crowd.refused(), "", 0);
    print("share of one core", worked / seconds * 100, "%", 15);
    print("sent to one who only looks on, in a minute", crowd.seen() / seconds * 60 / 1000, "KB", 400);
    const double memory = kingdom.memory();

    crowd.leave();
    const double stopped = clocks::steady();
    if (const std::string why = kingdom.stop(); !why.empty())
        throw std::runtime_error("the kingdom has not ended well: " + why);
    restarted.begin();
    crowd.enter(restarted);
    print("a restart, until all have their world again", clocks::steady() - stopped, "s", 20);
    print("memory, also while all enter at once", std::max(memory, restarted.memory()), "MB", 500);
    fmt::print("{} calls and {} armies\n", crowd.calls(), crowd.marches());
}

std::size_t number(std::string_view word) {
    std::size_t value = 0;
    std::from_chars(word.data(), word.data() + word.size(), value);
    return value;
}

}  // namespace

int main(int count, char** words) try {
    const std::size_t players = count == 4 ? number(words[1]) : 0;
    if (players < 2 || number(words[2]) >= players || number(words[3]) == 0) {
        fmt::print(stderr, "{}", USAGE);
        return 2;
    }
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    logs::set_level(logs::Level::warning);
    use_data(Data::load("data"));
    measure(players, number(words[2]), static_cast<double>(number(words[3])));
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "crowd: {}\n", error.what());
    return 1;
}
