#include "server/entrance.h"

#include <charconv>

#include "base/clock.h"
#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "server/ruler_names.h"
#include "wire/session_token.h"

namespace {

constexpr std::string_view NEWEST = "1.35";  ///< older versions are told of it

std::int64_t today() { return static_cast<std::int64_t>(clocks::device()); }

/// A part of a version; 0 when it is no number.
int whole(const std::string& part) {
    int number = 0;
    const char* const end = part.data() + part.size();
    return std::from_chars(part.data(), end, number).ptr == end ? number : 0;
}

std::string host_of(const std::string& url) {
    const auto start = url.find("://");
    const std::string rest = start == url.npos ? url : url.substr(start + 3);
    return rest.substr(0, rest.find('/'));
}

}  // namespace

bool is_older(std::string_view version, std::string_view than) {
    if (version.empty()) return true;
    const std::vector<std::string> a = text::split(version, "."), b = text::split(than, ".");
    for (std::size_t i = 0; i < std::max(a.size(), b.size()); ++i) {
        const int one = i < a.size() ? whole(a[i]) : 0, other = i < b.size() ? whole(b[i]) : 0;
        if (one != other) return one < other;
    }
    return false;
}

std::string Entrance::update_text() const {
    const std::string host = host_of(rules_.download_url);
    if (host.empty()) return "Ваша версия игры устарела";
    return text::filled("Ваша версия игры устарела. Скачайте %s на %s", NEWEST, host);
}

std::optional<Entrance::Identity> Entrance::identify(std::string_view token) const {
    if (rules_.session_key.empty()) return std::nullopt;
    const auto claims = session_token::read(token, rules_.session_key);
    const std::int64_t now = rules_.is_stand ? today() : realm_.now();
    if (!claims || claims->uid.empty() || claims->exp < now) return std::nullopt;
    return Identity{Id(claims->uid), claims->iat};
}

std::int64_t Entrance::least_since(Id uid) const {
    if (const GameState* const player = realm_.player(uid)) return player->auth_min;
    const auto cut = cut_at_.find(uid);
    return cut == cut_at_.end() ? 0 : cut->second;
}

bool Entrance::enter(Client& client, const AuthMessage& message) {
    client.newcomer = {};
    const auto refuse = [&](const auto& why) { return clients_.send(client, why), false; };
    const std::optional<Identity> identity = identify(message.token);
    if (!identity) return refuse(ErrorMessage{.text = "Вход не принят — войдите заново"});
    if (message.build < realm_.record.min_client)
        return refuse(OldClientMessage{rules_.download_url, realm_.record.min_client, message.build});
    const Id uid = identity->uid;
    if (identity->since < least_since(uid))
        return refuse(ErrorMessage{"Пароль изменён — войдите снова", "relogin"});
    // Each time he gets the whole map, and his last client has to go. He may try again.
    const char* const too_often = rules_.is_patient ? nullptr : limit_.refusal(uid, AuthMessage::KIND);
    if (too_often) return client.socket.close(4002, too_often), false;

    client.socket.admit();
    kick_others(client, uid, "other_device");
    GameState* player = realm_.player(uid);
    if (!player) player = newcomer(client, uid, message);
    if (!player) return false;
    client.protocol = message.protocol;
    client.is_old = is_older(message.version, NEWEST);
    client.forest = message.forest;
    client.takes_parts = message.others_parts;
    client.takes_changes = message.takes_changes;
    clients_.enter(client, *player);
    return true;
}

/// A new player with his city. Null when he still has to choose his people, or when there is no place left.
GameState* Entrance::newcomer(Client& client, Id uid, const AuthMessage& message) {
    const auto race = kind_named<Race>(message.race);
    if (!race || *race == Race::none) {
        client.newcomer = uid;
        clients_.send(client, NeedRaceMessage{});
        return nullptr;
    }
    const MapObjects& objects = realm_.home.kingdom.objects;
    const double start = clocks::steady();
    const std::size_t before = objects.size();
    GameState* const player = realm_.join(uid, *race, name_for_newcomer(realm_, message.name));
    if (!player) {
        clients_.send(client, ErrorMessage{.text = "В королевстве нет места"});
        return nullptr;
    }
    const double end = clocks::steady();
    logs::info("dalvorn: новый игрок {} ({}), замок {}, округа {} целей, {:.0f} мс, t={:.0f}", player->pname,
               name_of(*race), json::text(player->home_cell), objects.size() - before - 1,
               (end - start) * 1000, end * 1000);
    if (const auto cut = cut_at_.find(uid); cut != cut_at_.end()) {
        player->auth_min = cut->second;
        cut_at_.erase(cut);
    }
    return player;
}

void Entrance::cut_sessions(Client& client, const SessionCutMessage& message) {
    const Id uid = client.player ? client.player->uid : client.newcomer;
    if (uid.empty()) return;
    const std::optional<Identity> identity = identify(message.token);
    const bool is_own = identity && identity->uid == uid && identity->since > 0;
    const std::int64_t since = is_own ? identity->since : today();
    std::int64_t& least = client.player ? client.player->auth_min : cut_at_[uid];
    least = std::max(least, since);
    if (client.player) realm_.unsaved.add(uid);
    kick_others(client, uid, "password");
}

void Entrance::kick_others(Client& staying, Id uid, std::string_view why) {
    int count = 0;
    for (Client& client : clients_.all) {
        if (&client == &staying) continue;
        // Whoever comes back again and again doesn't leave a crowd of half-closed clients.
        if (client.kicked == uid) client.socket.hang_up();
        if (client.newcomer != uid && (!client.player || client.player->uid != uid)) continue;
        clients_.send(client, KickedMessage{std::string(why)});
        clients_.leave(client);
        client.kicked = uid;
        client.farewell = say_goodbye(client, why == "other_device" ? "другое устройство" : "пароль изменён");
        ++count;
    }
    if (count > 0)
        logs::info("dalvorn: Z-414 {} — выбито соединений {} ({})", uid.text().substr(0, 8), count, why);
}

Task<> Entrance::say_goodbye(Client& client, std::string reason) {
    constexpr double BEFORE = 1.5, PATIENCE = 10;  ///< seconds
    co_await wire_.pause(BEFORE);
    client.socket.close(4001, reason);
    co_await wire_.pause(PATIENCE);
    client.socket.hang_up();
}

void Entrance::close_idle() {
    constexpr double PATIENCE = 60, TO_CHOOSE = 600;  ///< seconds
    const double now = clocks::steady();
    for (Client& client : clients_.all) {
        if (client.player || !client.kicked.empty()) continue;
        if (now - client.since > (client.newcomer.empty() ? PATIENCE : TO_CHOOSE))
            client.socket.close(4000, "нет входа");
    }
}
