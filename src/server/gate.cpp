#include "server/gate.h"

#include <unistd.h>

#include <fstream>

#include "base/digest.h"
#include "base/log.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/tick.h"
#include "kingdom/geography.h"
#include "server/desk.h"
#include "server/map_news.h"
#include "server/others_news.h"
#include "server/report_news.h"
#include "server/ruler_names.h"
#include "server/season/live_view.h"
#include "server/stand/commands.h"
#include "wire/server.h"

namespace {

ServerRules for_players(int port, std::function<bool()> is_open) {
    ServerRules rules{.port = port, .connections = 6000, .sockets = 5500, .guests = 2500, .body = 0};
    rules.socket.inbound = 256 << 10;
    rules.socket.guest = 4 << 10;
    rules.socket.outbound = 3 << 20;
    rules.refuses_socket = [is_open = std::move(is_open)](const HttpRequest&) {
        return is_open() ? std::nullopt : std::optional(HttpAnswer{.status = 503});
    };
    return rules;
}

/// Whoever connects to it wants to know how the kingdom is, in whatever words he asks.
ServerRules for_operators(int port) {
    return {.port = port, .connections = 100, .patience = 2, .answers_halves = true};
}

/// What old clients find among the player's state: his fog, and the oldest ones also his reports.
struct OldKeys {
    Fog fog;
    std::vector<Report> reports;

    static constexpr Fields fields{field("fog", &OldKeys::fog),
                                   field("reports", &OldKeys::reports, omit_empty)};
};
std::string with_old_keys(std::string state, const GameState& player, int protocol) {
    const OldKeys old{player.fog, protocol < 2 ? player.reports : std::vector<Report>()};
    state.back() = ',';
    return state + json::text(old, Form::wire).substr(1);
}

double memory_mb() {
    std::ifstream file("/proc/self/statm");
    double all = 0, used = 0;  // in pages
    file >> all >> used;
    return math::round(used * static_cast<double>(::sysconf(_SC_PAGESIZE)) / (1 << 20) * 10) / 10;
}

}  // namespace

/// What there is once the kingdom has been loaded.
struct Gate::Opened {
    Opened(Gate& gate, Wire& wire, Realm& realm, const GateRules& rules);

    Gate& gate;
    Wire& wire;
    Realm& realm;
    const double pace;
    const bool is_stand;
    Clients clients;
    Answers answers;
    Entrance entrance;
    MapNews map;
    OthersNews others;
    ReportNews reports;
    Desk desk;
    Marks owed;              ///< players whose new state has not been sent yet
    std::int64_t told = 0;   ///< the last second that was told of
    double telling_ms = 0;   ///< how long that took
    bool news_wait = false;  ///< the second's, for some clients
    int others_wait = 0;     ///< parts of the clients for those of others' deeds, which come after them
    std::int64_t states_waited = 0;
    std::uint64_t last_number = 0;
    const double started = clocks::steady();
    const std::string terrain_md5;
    std::vector<Connection> heard;
    Tasks tasks;

    void offer_answers();
    void listen();
    void welcome(WebSocket socket);
    Task<> serve(std::list<Client>::iterator client);
    void handle(Client& client, std::string_view text);
    void test(Client& client, const RequestMessage& message);
    void enter(Client& client, const AuthMessage& message);
    void show_world(Client& client, bool moved);
    void tell();
    void begin_second();
    bool tell_second(std::size_t most);
    void tell_others(int parts);
    void tell_season(Client& client, std::int64_t before);
    void tell_states();
    bool send_state(Client& client, int seq);
    OrderedMap<std::string, double> step_times() const;
    void fill(ServerStatus& status);
    void pass_on(Id uid, const std::string& message);
};

struct Gate::Ports {
    Wire& wire;
    GateRules rules;
    Server players, operators;

    Ports(Gate& gate, Wire& wire, GateRules given)
        : wire(wire),
          rules(std::move(given)),
          players(wire, for_players(rules.port, [&gate] { return gate.opened_ != nullptr; }), {},
                  [&gate](WebSocket socket, const HttpRequest&) { gate.welcome(std::move(socket)); }),
          operators(wire, for_operators(rules.status_port),
                    [&gate](HttpRequest request) { return answer(gate, std::move(request)); }) {}

    static Task<HttpAnswer> answer(Gate& gate, HttpRequest request) {
        const bool wants_chests = request.path.starts_with("/summon_stats");
        HttpAnswer answer;
        if (wants_chests && gate.opened_)
            answer.body = json::text(gate.opened_->desk.audit.stats(gate.opened_->realm.now()));
        else
            answer.body = json::text(gate.status());
        co_return answer;
    }
};

Gate::Opened::Opened(Gate& gate, Wire& wire, Realm& realm, const GateRules& rules)
    : gate(gate),
      wire(wire),
      realm(realm),
      pace(rules.pace),
      is_stand(rules.entrance.is_stand),
      entrance(wire, realm, clients, rules.entrance),
      map(realm, clients, rules.paint),
      others(realm, clients),
      reports(realm, clients),
      desk(realm, clients, answers, entrance.update_text()),
      terrain_md5(digest::hex(digest::md5(geography::of(realm.home.kingdom.terrain()).geo_v))) {
    offer_answers();
    listen();
}

void Gate::Opened::offer_answers() {
    answers.offer(request::rename, [this](GameState& player, const std::string& name) {
        const Reply reply = rename(realm, player, name);
        if (reply) gate.renamed(player);
        return reply;
    });
    answers.offer(request::report, [this](GameState& player, Id id) { return reports.find(player, id); });
    answers.offer(request::report_heads, [this](GameState& player) {
        reports.send_heads(*clients.of(player.uid));
        return HeadsAnswer{.version = player.reports_v};
    });
    answers.offer(request::profile, [this](const GameState& player, Id uid) -> ProfileAnswer {
        const GameState* const seen = uid.empty() ? &player : realm.player(uid);
        if (!seen) return {.ok = false, .text = "Правитель не найден"};
        PublicProfile profile = rules::public_profile(*seen);
        if (const MapObject* const city = realm.city(seen->uid)) profile.power = math::to_int(city->power);
        return {.profile = std::move(profile)};
    });
    for (const auto& service : realm.services()) service->offer(answers);
    for (const std::string_view name : answers.missing())
        logs::debug("dalvorn: nobody answers the request {}", name);
}

void Gate::Opened::listen() {
    heard.push_back(realm.alerted.connect([this](const Alert& alert) { clients.alert(alert); }));
    heard.push_back(clients.missed.connect([this](const Alert& alert) { gate.missed(alert); }));
    heard.push_back(realm.toasted.connect([this](Id uid, const std::string& text) {
        constexpr std::int64_t MINUTE = 60;  // whoever isn't there then never hears it
        if (Client* const client = clients.of(uid))
            clients.send(*client, ToastMessage{text, realm.now(), realm.now() + MINUTE});
    }));
    heard.push_back(
        realm.messaged.connect([this](Id uid, const std::string& message) { pass_on(uid, message); }));
    heard.push_back(realm.moved.connect([this](Id uid, bool on_the_same_map) {
        if (Client* const client = clients.of(uid)) show_world(*client, on_the_same_map);
    }));
}

void Gate::Opened::pass_on(Id uid, const std::string& message) {
    if (!uid.empty()) {
        if (Client* const client = clients.of(uid)) clients.send_text(*client, message);
        return;
    }
    const auto text = std::make_shared<const std::string>(message);
    for (Client& client : clients.all)
        if (client.player) clients.send_text(client, text);
}

void Gate::Opened::welcome(WebSocket socket) {
    clients.all.emplace_front(++last_number, std::move(socket), clocks::steady());
    tasks.add(serve(clients.all.begin()));
}

/// Everybody has the same share of our time. Whoever wants more waits, and nobody behind him. Those who have
/// not entered can be many, and have little to say.
Task<> Gate::Opened::serve(std::list<Client>::iterator client) {
    constexpr double SHARE = 0.1, AHEAD = 2;  ///< a part of all time, and seconds
    constexpr double OUTSIDE = 0.2;           ///< seconds for a message
    for (;;) {
        co_await wire.turn();
        const auto text = client->socket.take();
        if (text) {
            const double start = clocks::steady();
            if (client->kicked.empty()) handle(*client, *text);
            const double end = clocks::steady();
            if (pace == 0) continue;
            client->busy_until = std::max(client->busy_until, start) + (client->player ? 1 / pace : OUTSIDE) +
                                 (end - start) / SHARE;
            if (client->busy_until <= end + AHEAD) continue;
        }
        if (client->socket.state() == WebSocket::State::closed) break;
        if (text)
            co_await wire.pause(client->busy_until - AHEAD - clocks::steady());
        else
            co_await client->socket.news();
    }
    clients.leave(*client);
    clients.all.erase(client);
}

void Gate::Opened::handle(Client& client, std::string_view text) {
    constexpr json::Rules RULES{.form = Form::wire, .foreign = true, .depth = 16};
    const std::string_view kind = message_kind(text);
    // One that makes no sense counts as empty, so that whoever waits for an answer gets it.
    const auto take = [&]<class Message>(Message message, auto use) {
        if (kind != Message::KIND) return false;
        if (json::parse(text, message, RULES)) {
            json::Raw whole;
            if (json::parse(text, whole, RULES)) return true;
            message = {};
        }
        use(message);
        return true;
    };
    take(CallMessage{}, [&](const CallMessage& call) { desk.call(client, call); }) ||
        take(RequestMessage{},
             [&](const RequestMessage& request) {
                 if (is_stand && client.player && request.method == "debug")
                     test(client, request);
                 else
                     desk.request(client, request);
             }) ||
        take(PingMessage{},
             [&](const PingMessage& ping) {
                 clients.send(client, PongMessage{realm.now(), ping.count});
             }) ||
        take(AuthMessage{}, [&](const AuthMessage& auth) { enter(client, auth); }) ||
        take(SessionCutMessage{}, [&](const SessionCutMessage& cut) { entrance.cut_sessions(client, cut); });
}

void Gate::Opened::test(Client& client, const RequestMessage& message) {
    client.seq = std::max(client.seq, message.seq);
    const json::Raw result = stand::command({realm, gate}, *client.player, message.arguments.text);
    clients.send(client, RequestAckMessage{message.seq, result});
}

void Gate::Opened::enter(Client& client, const AuthMessage& message) {
    if (client.player || !entrance.enter(client, message)) return;
    GameState& player = *client.player;
    client.told = told;
    rules::tick(player);
    map.show(client);
    send_state(client, 0);
    if (client.protocol >= 2) reports.send_heads(client);
    others.greet(client);
    for (const auto& service : realm.services()) service->entered(player);
    if (client.is_old) clients.send(client, ToastMessage{entrance.update_text()});
}

void Gate::Opened::show_world(Client& client, bool moved) {
    map.show(client, moved);
    if (!send_state(client, client.seq)) owed.add(client.player->uid);
    others.greet(client);
}

/// A second brings news for everybody. They go out in several frames, so that no call waits behind all of
/// them.
void Gate::Opened::tell() {
    constexpr std::size_t AT_ONCE = 200;
    const double start = clocks::steady();
    if (told != realm.now()) begin_second();
    if (news_wait) news_wait = !tell_second(AT_ONCE);
    if (!news_wait && others_wait > 0) tell_others(1);
    telling_ms += (clocks::steady() - start) * 1000;
    reports.tell();
    tell_states();
}

void Gate::Opened::begin_second() {
    constexpr std::int64_t PERIOD = 2;  ///< in which others' deeds are told
    tell_second(clients.all.size());    // whoever still waits for the news of the last one
    tell_others(others_wait);
    const std::int64_t before = std::exchange(told, realm.now());
    news_wait = true;
    if (told / PERIOD != before / PERIOD) {
        others.follow();
        others_wait = OthersNews::PARTS;
    }
    telling_ms = 0;
    map.follow();
    entrance.close_idle();
}

void Gate::Opened::tell_others(int parts) {
    others_wait -= parts;
    for (; parts > 0; --parts) others.tell();
}

/// Tells so many clients of the second. False when others still wait.
bool Gate::Opened::tell_second(std::size_t most) {
    for (Client& client : clients.all) {
        if (!client.player || client.told == told) continue;
        if (most-- == 0) return false;
        const std::int64_t before = std::exchange(client.told, told);
        map.tell(client);
        if (client.is_lost && client.socket.unsent() == 0) show_world(client, false);
        tell_season(client, before);
    }
    return true;
}

/// Each client has its turn every few seconds.
void Gate::Opened::tell_season(Client& client, std::int64_t before) {
    constexpr std::int64_t PERIOD = 5;
    const auto turn = [&client](std::int64_t second) {
        return (second - static_cast<std::int64_t>(client.number)) / PERIOD;
    };
    if (turn(told) != turn(before)) clients.send(client, live_view(realm, *client.player));
}

void Gate::Opened::tell_states() {
    constexpr std::size_t TOO_MUCH =
        2 << 20;  ///< bytes that wait: whoever reads slowly gets his last state only
    for (const Id uid : realm.unsent.take()) {
        others.note(uid);
        owed.add(uid);
    }
    for (const Id uid : owed.take()) {
        Client* const client = clients.of(uid);
        if (!client) continue;
        const bool waits = client->socket.unsent() > TOO_MUCH;
        states_waited += waits;
        if (waits || !send_state(*client, client->seq)) owed.add(uid);
    }
}

bool Gate::Opened::send_state(Client& client, int seq) {
    Written<SaveState> state(*client.player);
    if (client.protocol < 4)
        state.text = with_old_keys(std::move(state.text), *client.player, client.protocol);
    return clients.send(client, StateMessage{realm.now(), seq, std::move(state)});
}

/// Of the last second; and how the home map's ways were found since the start.
OrderedMap<std::string, double> Gate::Opened::step_times() const {
    const auto round = [](double ms) { return math::round(ms * 100) / 100; };
    OrderedMap<std::string, double> times;
    for (const auto& [step, ms] : realm.steps.ms()) times[std::string(step)] = round(ms);
    times["players_late"] = static_cast<double>(realm.late);
    times["send_objs"] = round(telling_ms);
    const NavStat& nav = realm.home.grid.stat;
    times["nav_ms"] = round(nav.tick_us / 1000);
    times["nav_syncs"] = static_cast<double>(nav.tick_syncs);
    times["nav_sync_ms"] = round(nav.tick_sync_us / 1000);
    times["nav_n"] = static_cast<double>(nav.n);
    times["nav_fail"] = static_cast<double>(nav.fail);
    times["nav_on_bridge"] = static_cast<double>(nav.on_bridge);
    times["nav_off_deck"] = 0;  // armies cross water from end to end of a deck, or not at all
    times["nav_avg_ms"] = round(nav.us / 1000 / std::max(1.0, times["nav_n"]));
    times["nav_max_ms"] = round(nav.max_us / 1000);
    return times;
}

void Gate::Opened::fill(ServerStatus& status) {
    const MapObjects& objects = realm.home.kingdom.objects;
    status.now = realm.now();
    status.uptime_s = static_cast<std::int64_t>(clocks::steady() - started);
    status.players = realm.players().size();
    status.online = clients.online();
    std::unordered_set<Id> alliances;
    for (const GameState* const player : realm.players()) {
        status.marches += player->marches.size();
        if (!player->alliance.empty()) alliances.insert(player->alliance);
    }
    status.alliances = alliances.size();
    status.objects = objects.size();
    status.gates = objects.of(ObjectKind::gate).size();
    status.flags = objects.of(ObjectKind::flag).size();
    status.next_id = realm.spawn.next_id;
    status.map_v = realm.home.kingdom.map_v();
    status.min_client = realm.record.min_client;
    status.terrain_md5 = terrain_md5;
    status.calls_total = desk.calls;
    status.calls_last_min = desk.calls_of_minute();
    status.send_fail = clients.failed;
    status.send_wait = states_waited;
    status.world_msg_max = map.largest;
    status.mem_mb = memory_mb();
    status.steps = step_times();
    for (const auto& service : realm.services())
        if (!service->status_key().empty())
            status.services[std::string(service->status_key())] = service->status();
}

Gate::Gate(Wire& wire, GateRules rules) : ports_(std::make_unique<Ports>(*this, wire, std::move(rules))) {}
Gate::~Gate() = default;

int Gate::port() const { return ports_->players.port(); }
int Gate::status_port() const { return ports_->operators.port(); }

void Gate::open(Realm& realm) {
    opened_ = std::make_unique<Opened>(*this, ports_->wire, realm, ports_->rules);
}

void Gate::welcome(WebSocket socket) {
    if (opened_) opened_->welcome(std::move(socket));
}

void Gate::tell() {
    if (opened_) opened_->tell();
}

void Gate::close() {
    if (!opened_) return;
    for (Client& client : opened_->clients.all) {
        opened_->clients.leave(client);
        client.socket.close(1001, "server stop");
    }
    opened_.reset();
}

ServerStatus Gate::status() {
    ServerStatus status;
    if (opened_) opened_->fill(status);
    status_asked(status);
    return status;
}

bool Gate::is_online(Id uid) const { return opened_ && opened_->clients.of(uid); }

void Gate::show_world(Id uid, bool moved) {
    if (Client* const client = opened_ ? opened_->clients.of(uid) : nullptr)
        opened_->show_world(*client, moved);
}
