#include "backend/backend.h"

#include <algorithm>
#include <charconv>
#include <filesystem>

#include "backend/chat.h"
#include "backend/messages.h"
#include "backend/one_by_one.h"
#include "backend/refusal.h"
#include "backend/storage.h"
#include "backend/troubles.h"
#include "base/base64.h"
#include "base/digest.h"
#include "base/text.h"
#include "wire/paint_names.h"

namespace {

constexpr std::size_t SAVED_BODY = 32 << 20;  ///< what the kingdom server may send at once
constexpr std::size_t ASKED_BODY = 4 << 10;   ///< and whoever else: thousands of them can wait
constexpr std::size_t CHAT_MESSAGE = 32 << 10;
constexpr int MAX_LISTED = 100;

const std::string NOTHING = "{}";
constexpr std::string_view PAINT = "/paint/";  ///< in our folder as in addresses

template <class T>
T parsed(std::string_view text) {
    T value;
    if (const auto fault = json::parse(text, value, {.form = Form::wire, .foreign = true}))
        throw Refusal(400, fault->text());
    return value;
}

/// What is sent to an operation of ours comes wrapped into a JSON text, unless "unwrap" says otherwise.
template <class T>
T unwrapped(const HttpRequest& request) {
    return parsed<T>(request.query_value("unwrap") ? request.body : parsed<std::string>(request.body));
}

int whole_of(const HttpRequest& request, std::string_view key, int fallback) {
    const std::string text = request.query_value(key).value_or("");
    int number = fallback;
    std::from_chars(text.data(), text.data() + text.size(), number);
    return std::clamp(number, 1, MAX_LISTED);
}

/// Whether a path is of this form, in which "*" stands for a piece of its own, which goes to `piece`.
bool fits(const std::string& path, std::string_view form, std::string& piece) {
    const auto star = form.find('*');
    if (star == std::string_view::npos) return path == form;
    const std::string_view before = form.substr(0, star), after = form.substr(star + 1);
    if (path.size() <= before.size() + after.size() || !path.starts_with(before) || !path.ends_with(after))
        return false;
    piece = path.substr(before.size(), path.size() - before.size() - after.size());
    return piece.find('/') == std::string::npos;
}

}  // namespace

struct Backend::Inside {
    Wire& wire;
    std::string folder;
    bool takes_troubles;
    std::string shown_by_clients;  ///< before they are signed in
    Database database;             ///< before the keys: another backend may have both
    Keys keys;
    Accounts accounts;
    Groups groups{database};
    Storage storage{database};
    Chat chat{wire, database, accounts, groups};
    OneByOne requests{wire};  ///< of each player
    Troubles troubles;
    Server server;

    Inside(Wire& wire, BackendRules rules);

    struct Asked {
        const HttpRequest& request;
        std::string piece;  ///< what "*" stands for in the path
        Session session;    ///< where one must be signed in
    };
    using Answer = Task<std::string> (Inside::*)(const Asked&);
    enum class Access { client, player, kingdom };  ///< shows the server key, a session token, the HTTP key
    struct Route {
        std::string_view method, path;
        Access access;
        Answer answer;
    };
    static const std::vector<Route> ROUTES;

    ServerRules within_limits(ServerRules rules);
    Task<HttpAnswer> answer(HttpRequest request);
    Task<HttpAnswer> carry_out(const HttpRequest& request);
    Task<std::string> answer_player(const Route& route, Asked& asked);
    HttpAnswer paint(const std::string& path) const;
    void check_access(Access access, Asked& asked);
    bool has_http_key(const HttpRequest& request) const;
    std::optional<HttpAnswer> refuse_socket(const HttpRequest& request);
    void accept(WebSocket socket, const HttpRequest& request);

    Task<std::string> authenticate(const Asked& asked);
    Task<std::string> refresh(const Asked& asked);
    Task<std::string> sign_out(const Asked& asked);
    Task<std::string> set_display_name(const Asked& asked);
    Task<std::string> change_password(const Asked& asked);
    Task<std::string> found_group(const Asked& asked);
    Task<std::string> list_groups(const Asked& asked);
    Task<std::string> own_groups(const Asked& asked);
    Task<std::string> join(const Asked& asked);
    Task<std::string> leave(const Asked& asked);
    Task<std::string> history(const Asked& asked);
    Task<std::string> load(const Asked& asked);
    Task<std::string> save(const Asked& asked);
    Task<std::string> notify(const Asked& asked);
    Task<std::string> member(const Asked& asked);
    Task<std::string> rename(const Asked& asked);
    Task<std::string> trouble(const Asked& asked);
};

const std::vector<Backend::Inside::Route> Backend::Inside::ROUTES = {
    {"POST", "/v2/account/authenticate/email", Access::client, &Inside::authenticate},
    {"POST", "/v2/account/session/refresh", Access::client, &Inside::refresh},
    {"POST", "/v2/session/logout", Access::player, &Inside::sign_out},
    {"PUT", "/v2/account", Access::player, &Inside::set_display_name},
    {"POST", "/v2/rpc/acc_password", Access::player, &Inside::change_password},
    {"POST", "/v2/rpc/alliance_create", Access::player, &Inside::found_group},
    {"GET", "/v2/group", Access::player, &Inside::list_groups},
    {"GET", "/v2/user/*/group", Access::player, &Inside::own_groups},
    {"POST", "/v2/group/*/join", Access::player, &Inside::join},
    {"POST", "/v2/group/*/leave", Access::player, &Inside::leave},
    {"GET", "/v2/channel/*", Access::player, &Inside::history},
    {"POST", "/v2/rpc/ks_load", Access::kingdom, &Inside::load},
    {"POST", "/v2/rpc/ks_save", Access::kingdom, &Inside::save},
    {"POST", "/v2/rpc/ks_notify", Access::kingdom, &Inside::notify},
    {"POST", "/v2/rpc/ks_member", Access::kingdom, &Inside::member},
    {"POST", "/v2/rpc/ks_rename", Access::kingdom, &Inside::rename},
    {"POST", "/v2/rpc/trouble", Access::kingdom, &Inside::trouble},
};

Backend::Inside::Inside(Wire& wire, BackendRules rules)
    : wire(wire),
      folder(rules.folder),
      takes_troubles(rules.troubles),
      shown_by_clients("Basic " + base64::encode(rules.server_key + ":")),
      database(rules.folder + "/backend.db"),
      keys(Keys::of_folder(rules.folder, rules.paint_address)),
      accounts(wire, database, rules.accounts, keys.session),
      server(
          wire, within_limits(std::move(rules.server)),
          [this](HttpRequest request) { return answer(std::move(request)); },
          [this](WebSocket socket, const HttpRequest& request) { accept(std::move(socket), request); }) {}

ServerRules Backend::Inside::within_limits(ServerRules rules) {
    rules.socket.inbound = CHAT_MESSAGE;
    rules.sockets = rules.connections / 4 * 3;  // the kingdom must always be able to save
    rules.refuses_socket = [this](const HttpRequest& head) { return refuse_socket(head); };
    rules.is_own = [this](const HttpRequest& head) { return has_http_key(head); };
    rules.own_body = SAVED_BODY;
    rules.body = ASKED_BODY;
    return rules;
}

Task<HttpAnswer> Backend::Inside::answer(HttpRequest request) {
    if (!has_http_key(request)) co_await wire.turn();  // the kingdom doesn't wait behind the players
    const Trouble* const expected = troubles.next(request.path);
    const Trouble trouble = expected ? *expected : Trouble{.count = 0};
    if (expected && trouble.kind == Trouble::Kind::fail)
        co_return HttpAnswer{503, json::text(Message{"failed as ordered"})};
    HttpAnswer answer = co_await carry_out(request);
    if (expected && trouble.kind == Trouble::Kind::late) co_await wire.pause(trouble.seconds);
    answer.breaks_off = expected && trouble.kind == Trouble::Kind::breaks;
    co_return answer;
}

Task<HttpAnswer> Backend::Inside::carry_out(const HttpRequest& request) {
    HttpAnswer answer;
    const bool is_kingdom = has_http_key(request);
    try {
        if (request.method == "GET" && request.path.starts_with(PAINT)) co_return paint(request.path);
        Asked asked{request, {}, {}};
        const auto route = std::find_if(ROUTES.begin(), ROUTES.end(), [&](const Route& each) {
            return request.method == each.method && fits(request.path, each.path, asked.piece);
        });
        if (route == ROUTES.end()) throw Refusal(404, "Здесь ничего нет");
        check_access(route->access, asked);
        if (route->access == Access::player)
            answer.body = co_await answer_player(*route, asked);
        else
            answer.body = co_await (this->*route->answer)(asked);
    } catch (const Refusal& refusal) {
        // The kingdom server wants to know in the answer itself what was wrong.
        if (is_kingdom) {
            const Done refused{.ok = false, .err = refusal.what(), .bytes = request.body.size()};
            answer.body = json::text(refused);
        } else {
            answer.status = refusal.status;
            answer.body = json::text(Message{refusal.what()});
        }
    }
    co_return answer;
}

/// However many requests a player has under way, he holds up the others with one at a time.
Task<std::string> Backend::Inside::answer_player(const Route& route, Asked& asked) {
    auto line = requests.begin(asked.session.uid);
    const OneByOne::Turn under_way = co_await std::move(line);
    co_await wire.turn();               // behind one request of each other player
    check_access(route.access, asked);  // the session may have ended meanwhile
    co_return co_await (this->*route.answer)(asked);
}

/// The painted ground is for everybody; accounts and keys lie beside it.
HttpAnswer Backend::Inside::paint(const std::string& path) const {
    const std::string_view rest = std::string_view(path).substr(PAINT.size());
    const std::string_view geo = rest.substr(0, rest.find('/'));
    const std::string_view name = rest.substr(std::min(geo.size() + 1, rest.size()));
    const std::string file = folder + path;
    const auto kind = [](const std::string& place) {  // a link could lead to them
        std::error_code unknown;
        return std::filesystem::symlink_status(place, unknown).type();
    };
    if (!paint::is_geo(geo) || (name != paint::MANIFEST && !paint::is_file(name)) ||
        kind(file.substr(0, file.rfind('/'))) != std::filesystem::file_type::directory ||
        kind(file) != std::filesystem::file_type::regular)
        throw Refusal(404, "Здесь ничего нет");
    return {.file = file, .type = "application/octet-stream"};
}

bool Backend::Inside::has_http_key(const HttpRequest& request) const {
    const auto key = request.query_value("http_key");
    return key && digest::same(*key, keys.http);
}

void Backend::Inside::check_access(Access access, Asked& asked) {
    constexpr std::string_view BEARER = "Bearer ";
    const std::string_view shown = asked.request.header("Authorization");
    if (access == Access::client && shown != shown_by_clients) throw Refusal(401, "Нужен ключ сервера");
    if (access == Access::kingdom && !has_http_key(asked.request)) throw Refusal(401, "Нужен ключ");
    if (access != Access::player) return;
    if (!shown.starts_with(BEARER)) throw Refusal(401, "Войдите снова");
    asked.session = accounts.session_of(shown.substr(BEARER.size()));
}

std::optional<HttpAnswer> Backend::Inside::refuse_socket(const HttpRequest& request) {
    try {
        if (request.path != "/ws") throw Refusal(404, "Здесь ничего нет");
        accounts.session_of(request.query_value("token").value_or(""));
        return {};
    } catch (const Refusal& refusal) {
        return HttpAnswer{refusal.status, json::text(Message{refusal.what()})};
    }
}

void Backend::Inside::accept(WebSocket socket, const HttpRequest& request) {
    try {
        Session session = accounts.session_of(request.query_value("token").value_or(""));
        chat.welcome(std::move(socket), std::move(session), request.peer);
    } catch (const Refusal&) {
        socket.close(1008, "sign in again");  // the session ended while the socket opened
    }
}

Task<std::string> Backend::Inside::authenticate(const Asked& asked) {
    const HttpRequest& request = asked.request;
    const auto [email, password] = parsed<Credentials>(request.body);
    SignedIn answer;
    if (request.query_value("create") == "false") {
        answer = co_await accounts.sign_in(email, password, request.peer);
    } else {
        const std::string name = request.query_value("username").value_or("");
        answer = co_await accounts.sign_up(name, email, password, request.peer);
    }
    co_return json::text(answer);
}

Task<std::string> Backend::Inside::refresh(const Asked& asked) {
    co_return json::text(accounts.refresh(parsed<RefreshToken>(asked.request.body).token));
}

Task<std::string> Backend::Inside::sign_out(const Asked& asked) {
    accounts.sign_out(asked.session);
    co_return NOTHING;
}

Task<std::string> Backend::Inside::set_display_name(const Asked& asked) {
    accounts.set_display_name(asked.session.uid, parsed<DisplayName>(asked.request.body).display_name);
    co_return NOTHING;
}

Task<std::string> Backend::Inside::change_password(const Asked& asked) {
    const auto change = unwrapped<PasswordChange>(asked.request);
    co_await accounts.change_password(asked.session, change.before, change.after, asked.request.peer);
    co_return NOTHING;
}

Task<std::string> Backend::Inside::found_group(const Asked& asked) {
    const auto wish = unwrapped<NewGroup>(asked.request);
    co_return json::text(groups.found(asked.session.uid, wish.name, wish.tag));
}

Task<std::string> Backend::Inside::list_groups(const Asked& asked) {
    const std::string name = asked.request.query_value("name").value_or("");
    co_return json::text(GroupList{groups.list(name, whole_of(asked.request, "limit", MAX_LISTED))});
}

Task<std::string> Backend::Inside::own_groups(const Asked& asked) {
    if (asked.piece != asked.session.uid) throw Refusal(403, "Это видит только сам игрок");
    UserGroupList own;
    if (auto membership = groups.of(asked.session.uid)) own.user_groups.push_back(std::move(*membership));
    co_return json::text(own);
}

Task<std::string> Backend::Inside::join(const Asked& asked) {
    groups.join(asked.session.uid, asked.piece);
    co_return NOTHING;
}

Task<std::string> Backend::Inside::leave(const Asked& asked) {
    groups.leave(asked.session.uid, asked.piece);
    co_return NOTHING;
}

Task<std::string> Backend::Inside::history(const Asked& asked) {
    if (asked.request.query_value("forward").value_or("false") != "false")
        throw Refusal(400, "the newest line comes first");
    const int limit = whole_of(asked.request, "limit", MAX_LISTED);
    co_return json::text(MessageList{chat.history(asked.session.uid, http::decode(asked.piece), limit)});
}

Task<std::string> Backend::Inside::load(const Asked& asked) {
    co_return storage.load(unwrapped<LoadCall>(asked.request).cursor);
}

Task<std::string> Backend::Inside::save(const Asked& asked) {
    co_return json::text(Done{.n = storage.save(unwrapped<SaveCall>(asked.request))});
}

Task<std::string> Backend::Inside::notify(const Asked& asked) {
    auto call = unwrapped<NotifyCall>(asked.request);
    chat.notify(call.uid, {std::move(call.subject), std::move(call.content.text), call.code});
    co_return json::text(Done{});
}

Task<std::string> Backend::Inside::member(const Asked& asked) {
    const auto call = unwrapped<MemberCall>(asked.request);
    const auto membership = groups.of(call.uid);
    if (!membership || membership->group.id != call.gid) throw Refusal(403, "not a member");
    const auto tag = parsed<GroupTag>(membership->group.metadata).tag;
    co_return json::text(Done{.tag = tag, .name = membership->group.name});
}

Task<std::string> Backend::Inside::rename(const Asked& asked) {
    const auto call = unwrapped<RenameCall>(asked.request);
    accounts.set_display_name(call.uid, call.name);
    co_return json::text(Done{});
}

Task<std::string> Backend::Inside::trouble(const Asked& asked) {
    if (!takes_troubles) throw Refusal(404, "not started for tests");
    troubles.add(unwrapped<Trouble>(asked.request));
    co_return json::text(Done{});
}

Backend::Backend(Wire& wire, BackendRules rules)
    : inside_(std::make_unique<Inside>(wire, std::move(rules))) {}
Backend::~Backend() = default;

int Backend::port() const { return inside_->server.port(); }
