#include <fmt/core.h>
#include <poll.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <set>

#include "base/action.h"
#include "base/clock.h"
#include "base/files.h"
#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "content/data.h"
#include "content/game.h"
#include "game/dispatch.h"
#include "game/tick.h"
#include "net/session.h"
#include "players/news.h"
#include "players/script.h"

namespace {

constexpr const char* HELP = R"(usage: player LOGIN [SCRIPT]

Plays without pictures in the kingdom of this machine, as it runs under ./run, and prints what the player would read.
He takes a script (src/players/script.h), whose times count from his arrival, or orders from the keyboard, one a line:

  start_upgrade ["farm"]     an action of the game or a request of the kingdom
  say Привет!                to all; `tell Привет!` to his alliance
  found Волки VLK            an alliance; `join Волки` and `leave`
  debug ["troops", {"infantry:1": 500}]     of a test stand (src/server/stand/)
  wait 5                     seconds
  quit

Whoever is new founds a city of the people that the script or PEOPLE names. His password is in PASSWORD. Programs at
other ports than usual are found through BACKEND_PORT and DALVORN_PORT.
)";

struct NamedRequest {
    std::string_view name, method, part;
};
constexpr NamedRequest REQUESTS[] = {
#define REQUEST(id, signature, ...) {request::id.name, request::id.method, request::id.part},
#define QUESTION(id, signature, wire_name) {request::id.name, request::id.method, request::id.part},
#include "protocol/requests.def"
#undef QUESTION
#undef REQUEST
    {"debug", "debug", ""},
};

std::string variable(const char* name, const std::string& usual) {
    const char* const value = std::getenv(name);
    return value && *value ? value : usual;
}

/// A folder for one visit: he signs in anew each time.
class Folder {
  public:
    Folder() {
        std::string made = std::filesystem::temp_directory_path() / "player_XXXXXX";
        if (!mkdtemp(made.data())) throw std::runtime_error("no folder for temporary files");
        path_ = made;
    }
    Folder(const Folder&) = delete;
    Folder& operator=(const Folder&) = delete;
    ~Folder() {
        std::error_code ignored;
        std::filesystem::remove_all(path_, ignored);
    }
    std::string file(const char* name) const { return path_ / name; }

  private:
    std::filesystem::path path_;
};

class Player {
  public:
    Player() {
        session_.attach(game_, clock_);
        listen();
    }

    void arrive(const std::string& login, Race race) {
        const std::string password = variable("PASSWORD", "password");
        auto answer = finish(session_.sign_in(login, password));
        if (answer.no_login) answer = finish(session_.sign_up(login, password));
        if (!answer.ok) throw std::runtime_error(answer.error);
        race_ = race;
        session_.enter();
        run([this] { return entered_; });
        began_ = game_.now();
    }

    void obey(const std::string& order, const std::string& words) {
        say(text::trim("> " + order + " " + words));
        if (order == "wait") {
            wait_until(game_.now() + std::atoll(words.c_str()));
        } else if (order == "say" || order == "tell") {
            talk(order == "say" ? ChatRoom::world : ChatRoom::alliance, words);
        } else if (order == "found") {
            const std::size_t blank = words.rfind(' ');
            if (blank == std::string::npos) return say("Нужны название и метка");
            say(finish(session_.alliance_create(words.substr(0, blank), words.substr(blank + 1))).text);
        } else if (order == "join") {
            join(words);
        } else if (order == "leave") {
            say(finish(session_.alliance_leave()).text);
        } else {
            const std::string arguments = words.empty() ? "[]" : with_targets(game_, words);
            const auto request = std::ranges::find(REQUESTS, order, &NamedRequest::name);
            if (request != std::end(REQUESTS))
                ask(*request, arguments);
            else
                act(order, arguments);
        }
    }

    void wait_until(std::int64_t second) {
        run([&] { return game_.now() >= second; });
    }
    std::int64_t began() const { return began_; }

    /// Takes orders until there are no more.
    void obey_keyboard() {
        std::string typed;
        for (;;) {
            pass();
            pollfd keyboard{STDIN_FILENO, POLLIN, 0};
            if (::poll(&keyboard, 1, 0) <= 0) continue;
            char some[4096];
            const ssize_t size = ::read(STDIN_FILENO, some, sizeof some);
            if (size > 0) typed.append(some, static_cast<std::size_t>(size));
            if (size <= 0 && !typed.empty()) typed += '\n';
            for (std::size_t end; (end = typed.find('\n')) != std::string::npos;) {
                const std::string line = text::trim(typed.substr(0, end));
                typed.erase(0, end + 1);
                if (line == "quit") return;
                const std::size_t blank = std::min(line.find(' '), line.size());
                try {
                    if (!line.empty()) obey(line.substr(0, blank), text::trim(line.substr(blank)));
                } catch (const Mistake& mistake) {
                    say(mistake.what());
                }
            }
            if (size <= 0) return;
        }
    }

    /// Waits until the kingdom has answered all that he has sent.
    void finish() { static_cast<void>(finish(session_.ask(request::report_heads))); }

  private:
    using Mistake = std::runtime_error;

    /// He can't go on by himself.
    struct Gone : std::exception {
        const char* what() const noexcept override { return "Игра окончена"; }
    };

    static SessionRules rules_in(const Folder& folder) {
        SessionRules rules;
        rules.host.server_key = data().game.kingdom.server_key;
        rules.host.backend_port = std::atoi(variable("BACKEND_PORT", "7350").c_str());
        rules.host.game_port = std::atoi(variable("DALVORN_PORT", "7360").c_str());
        rules.folder = folder.file("");
        return rules;
    }

    void listen() {
        const auto hear = [this](auto& signal, auto then) { heard_.push_back(signal.connect(then)); };
        hear(game_.toast, [this](const Toast& toast) { say(told_ = toast.text); });
        hear(game_.report_added, [this](const Report& report) {
            for (const std::string& line : news::report_lines(report)) say("    " + line);
        });
        hear(session_.status_changed, [this](const std::string& status) {
            if (!status.empty()) say(status);
        });
        hear(session_.entered, [this] {
            entered_ = true;
            say(text::filled("%s в королевстве", game_.pname));
        });
        hear(session_.need_race, [this] { session_.enter(race_); });
        hear(session_.need_account, [this](Net::SignIn) { is_gone_ = true; });
        hear(session_.old_client, [this](const std::string&) { is_gone_ = true; });
        hear(session_.kicked, [this](Net::Kick why) {
            say(why == Net::Kick::password ? "Пароль изменён — войдите заново" : "Вход с другого устройства");
            is_gone_ = true;
        });
        hear(session_.chat_changed, [this] { read_chat(); });
        hear(session_.others_changed, [this] { look_around(); });
        hear(session_.alliance_changed, [this] { read_alliance(); });
    }

    void read_chat() {
        for (const ChatRoom room : {ChatRoom::world, ChatRoom::alliance})
            for (const ChatMessage& line : session_.history(room)) {
                if (!read_.insert(line.id.empty() ? line.time + line.text : line.id).second) continue;
                const std::string tag = line.tag.empty() ? "" : "[" + line.tag + "] ";
                say(text::filled("%s · %s%s: %s", room == ChatRoom::world ? "Мир" : "Альянс", tag,
                                 line.ruler.empty() ? line.name : line.ruler, line.text));
            }
    }
    void look_around() {
        for (const OtherMarch& march : session_.others())
            if (seen_.insert(march_key(march)).second)
                say(text::filled("%s ведёт армию: %d", march.name, march.count));
    }
    void read_alliance() {
        const AllianceGroup& group = session_.group();
        if (std::exchange(alliance_, group.id) == group.id) return;
        say(group.empty() ? "Вы вне альянса" : text::filled("Ваш альянс — [%s] %s", group.tag, group.name));
    }
    void look_at_armies() {
        std::set<std::string> armies;
        for (const March& march : game_.marches) {
            const std::string army = fmt::format("{} {}", march.id.text(), name_of(march.phase));
            if (!armies_.contains(army)) say("    " + news::army_line(game_, march));
            armies.insert(army);
        }
        armies_ = std::move(armies);
    }

    void talk(ChatRoom room, const std::string& words) {
        const double end = clocks::steady() + 10;
        run([&] { return session_.is_joined(room) || clocks::steady() > end; });
        if (!session_.say(room, words)) say("Никто не слышит");
    }
    void join(const std::string& name) {
        const auto known = finish(session_.alliance_list(name));
        if (!known) return say("Нет связи с сервером");
        const auto alliance = std::ranges::find(*known, name, &AllianceRow::name);
        if (alliance == known->end()) return say("Такого альянса нет");
        say(finish(session_.alliance_join(alliance->id)).text);
    }
    void ask(const NamedRequest& request, std::string arguments) {
        if (!request.part.empty())
            arguments = fmt::format("[\"{}\"{}{}", request.part, arguments == "[]" ? "" : ",",
                                    std::string_view(arguments).substr(1));
        told_.clear();
        const json::Raw answer = finish(session_.k(std::string(request.method), std::move(arguments)));
        Reply reply;
        if (json::parse(answer.text, reply, {.form = Form::wire}) || reply.text.empty())
            say(answer.text);
        else if (reply.text != told_)
            say(reply.text);
    }
    /// As a client does: the order travels, and is tried here.
    void act(const std::string& action, const std::string& arguments) {
        const SentCall sent{&session_, session_.send_call(action, arguments)};
        if (sent.number == 0) return;
        const SentCall outer = std::exchange(game_.call, sent);
        const auto result = dispatch(game_, action, arguments);
        if (result && result->ok && !game_.call.has_fail_text)
            game_.call.after_ok([](const ActionResult&) {}, action_detail::REFUSED);
        game_.call = outer;
        if (!result) return say("Такого приказа нет");
        if (result->ok)
            say(result->text);
        else if (result->text.empty())
            say("Нельзя");  // a refusal with a text comes from the kingdom
    }

    template <class Done>
    void run(Done done) {
        while (!done()) pass();
    }
    template <class T>
    T finish(Task<T> task) {
        run([&] { return task.done(); });
        return task.take();
    }
    void pass() {
        wire_.wait(0.02);
        session_.pass();
        if (is_gone_) throw Gone();
        if (!entered_ || !game_.has_game()) return;
        rules::tick(game_);
        look_at_armies();
    }

    void say(const std::string& text) const {
        if (text.empty()) return;
        const std::int64_t at = began_ > 0 ? game_.now() - began_ : 0;
        fmt::print("{:02}:{:02}:{:02}  {}\n", at / 3600, at / 60 % 60, at % 60, text);
        std::fflush(stdout);
    }

    Folder folder_;
    Wire wire_;
    GameClock clock_;
    GameState game_{clock_, GameState::Mode::predicting};
    PlayerSession session_{wire_, rules_in(folder_)};
    Race race_ = Race::none;
    bool entered_ = false, is_gone_ = false;
    std::int64_t began_ = 0;
    std::string alliance_;
    std::string told_;  ///< the last toast: the kingdom may tell an answer as one, too
    std::set<std::string> read_, seen_, armies_;
    std::vector<Connection> heard_;
};

}  // namespace

int main(int count, char** words) try {
    if (count < 2 || count > 3 || words[1][0] == '-') {
        fmt::print(stderr, "{}", HELP);
        return 2;
    }
    logs::set_level(logs::Level::warning);
    use_data(Data::load("data"));
    Script script;
    if (count == 3) script = Script::parse(files::read(words[2]));
    if (script.race == Race::none) {
        const std::string people = variable("PEOPLE", "humans");
        script.race = kind_named<Race>(people).value_or(Race::none);
        if (script.race == Race::none) throw std::runtime_error("no people is called " + people);
    }

    Player player;
    player.arrive(words[1], script.race);
    for (const Script::Line& line : script.lines) {
        player.wait_until(player.began() + line.at);
        if (!line.action.empty()) player.obey(line.action, line.arguments);
    }
    if (count == 2) player.obey_keyboard();
    player.finish();
    return 0;
} catch (const std::exception& error) {
    fmt::print(stderr, "player: {}\n", error.what());
    return 1;
}
