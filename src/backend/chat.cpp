#include "backend/chat.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <ctime>

#include "backend/refusal.h"
#include "backend/unique_id.h"
#include "base/clock.h"
#include "base/log.h"
#include "base/text.h"

namespace {

constexpr std::string_view ROOM_FOR_ALL = "world";
constexpr int SOCKETS = 4;        ///< of a player, who may have as many devices
constexpr int KEPT_LINES = 100;   ///< of a channel
constexpr int KEPT_NOTICES = 20;  ///< that go out of date, of a player who is away; and as many others
constexpr std::size_t MAX_CONTENT = 1024;        ///< of a line, with the name of who says it
constexpr double MESSAGE_TIME = 0.1, AHEAD = 1;  ///< seconds: ten messages at once, then ten a second

/// Seconds that each try to say a line takes of its player's time, and how far he may be ahead: he says ten
/// lines at once, then one a second.
constexpr double LINE_TIME = 1, LINES_AHEAD = 10;
/// Seconds that the others need to read a line, and how far they may be behind: a whole alliance answers its
/// leader at once.
constexpr double READING_TIME = 1.0 / 3, READERS_BEHIND = 20;
constexpr double LONGEST_TURN = 60;  ///< seconds, however many talk from one network

std::string channel_of(int type, const std::string& target) { return std::to_string(type) + "." + target; }

// What a client sends: one of the three, with a number of its own.

struct Nothing {
    static constexpr Fields fields{};
};
struct Envelope {
    std::string cid;
    std::optional<ChannelJoin> channel_join;
    std::optional<ChannelSend> channel_message_send;
    std::optional<Nothing> ping;
    static constexpr Fields fields{
        field("cid", &Envelope::cid), field("channel_join", &Envelope::channel_join),
        field("channel_message_send", &Envelope::channel_message_send), field("ping", &Envelope::ping)};
};

// What it gets back, with the same number.

struct Channel {
    std::string id;
    static constexpr Fields fields{field("id", &Channel::id)};
};
struct Receipt {
    std::string channel_id, message_id;
    static constexpr Fields fields{field("channel_id", &Receipt::channel_id),
                                   field("message_id", &Receipt::message_id)};
};
struct Error {
    int code = 0;
    std::string message;
    static constexpr Fields fields{field("code", &Error::code), field("message", &Error::message)};
};
struct Answer {
    std::string cid;
    std::optional<Channel> channel;
    std::optional<Receipt> channel_message_ack;
    std::optional<Nothing> pong;
    std::optional<Error> error;
    static constexpr Fields fields{field("cid", &Answer::cid), field("channel", &Answer::channel),
                                   field("channel_message_ack", &Answer::channel_message_ack),
                                   field("pong", &Answer::pong), field("error", &Answer::error)};
};

// What reaches it unasked.

struct NoticeList {
    std::vector<json::Raw> notifications;
    static constexpr Fields fields{field("notifications", &NoticeList::notifications)};
};
struct Push {
    std::optional<ChannelMessage> channel_message;
    std::optional<NoticeList> notifications;
    static constexpr Fields fields{field("channel_message", &Push::channel_message),
                                   field("notifications", &Push::notifications)};
};

struct Said {
    std::string text;
    static constexpr Fields fields{field("text", &Said::text)};
};
/// Whether it is what our clients send. Some of them show whatever comes, however long it is.
bool fits(const std::string& content) {
    Said said;
    return content.size() <= MAX_CONTENT && !json::parse(content, said, {.foreign = true, .depth = 8}) &&
           said.text == text::one_line(said.text, LONGEST_CHAT_LINE);
}

/// What a notice says of itself.
struct Content {
    std::int64_t until = 0;  ///< afterwards it needs no telling any more; 0: it always does
    static constexpr Fields fields{field("until", &Content::until)};
};
std::int64_t until_of(const Notice& notice) {
    Content content;
    return json::parse(notice.content, content) ? 0 : content.until;
}

}  // namespace

Chat::Chat(Wire& wire, Database& database, Accounts& accounts, Groups& groups)
    : wire_(wire), database_(database), groups_(groups) {
    Rows last = database.ask("SELECT coalesce(max(number), 0) FROM notices");
    last_notice_ = last.next() ? last.whole(0) : 0;
    on_session_ended_ = accounts.session_ended.connect([this](const std::string& session) {
        for (Client& client : clients_)
            if (client.session.id == session) client.socket.close(1008, "signed out");
    });
    on_left_ = groups.left.connect([this](const std::string& uid, const std::string& group) {
        const std::string channel = channel_of(ChannelJoin::GROUP, group);
        std::erase_if(listeners_[channel], [&](const Client* client) { return client->session.uid == uid; });
        database_.change(
            R"(DELETE FROM lines WHERE channel = ? AND NOT EXISTS (SELECT 1 FROM members WHERE "group" = ?))",
            channel, group);
    });
}

void Chat::welcome(WebSocket socket, Session session, std::string network) {
    clients_.push_front({std::move(socket), std::move(session), std::move(network)});
    hang_up_on_old_ones(clients_.front().session.uid);
    tasks_.add(bring_notices(clients_.front()));
    tasks_.add(serve(clients_.begin()));
}

/// Whoever lost the network comes back while his old sockets still seem open.
void Chat::hang_up_on_old_ones(const std::string& uid) {
    int count = 0;
    for (Client& client : clients_)
        if (client.session.uid == uid && ++count > SOCKETS) client.socket.hang_up();
}

Task<> Chat::serve(Clients::iterator client) {
    for (;;) {
        co_await wire_.turn();
        const auto text = client->socket.take();
        if (text) {
            send(*client, std::make_shared<const std::string>(handle(*client, *text).text));
            // Whoever sends a flood holds up nobody but himself.
            const double now = clocks::steady();
            client->busy_until = std::max(client->busy_until, now) + MESSAGE_TIME;
            if (client->busy_until <= now + AHEAD) continue;
        }
        if (client->socket.state() == WebSocket::State::closed) break;
        if (text)
            co_await wire_.pause(client->busy_until - AHEAD - clocks::steady());
        else
            co_await client->socket.news();
    }
    drop(*client);
    clients_.erase(client);
}

json::Raw Chat::handle(Client& client, std::string_view text) {
    Envelope envelope;
    Answer answer;
    try {
        if (json::parse(text, envelope, {.foreign = true, .depth = 8})) throw Refusal(400, "no envelope");
        answer.cid = envelope.cid;
        if (const auto& wish = envelope.channel_join) {
            if (!wish->persistence || wish->hidden)
                throw Refusal(400, "all lines are kept, nobody is hidden");
            answer.channel = Channel{join(client, wish->target, wish->type)};
        } else if (const auto& line = envelope.channel_message_send) {
            answer.channel_message_ack =
                Receipt{line->channel_id, say(client, line->channel_id, line->content)};
        } else if (envelope.ping) {
            answer.pong = Nothing();
        } else {
            throw Refusal(400, "nothing to do");
        }
    } catch (const Refusal& refusal) {
        answer.error = Error{refusal.status, refusal.what()};
    } catch (const std::exception& error) {
        logs::error("chat: {}", error.what());
        answer.error = Error{500, "Ошибка сервера"};
    }
    return {json::text(answer)};
}

std::string Chat::join(Client& client, const std::string& target, int type) {
    std::string channel = channel_of(type, target);
    check_member(client.session.uid, channel);
    auto& listeners = listeners_[channel];
    if (std::find(listeners.begin(), listeners.end(), &client) == listeners.end())
        listeners.push_back(&client);
    return channel;
}

std::string Chat::say(const Client& client, const std::string& channel, const std::string& content) {
    check_member(client.session.uid, channel);
    if (!fits(content)) throw Refusal(400, "Это не отправить");
    check_pause(client, channel);
    const std::string time = fmt::format("{:%FT%TZ}", fmt::gmtime(std::time(nullptr)));
    const ChannelMessage line{channel, unique_id(), client.session.uid, client.session.name, content, time};
    const std::string text = json::text(line);

    Transaction change(database_);
    database_.change("INSERT INTO lines(channel, message) VALUES(?, ?)", channel, text);
    database_.change(
        "DELETE FROM lines WHERE channel = ?1 AND number <= "
        "(SELECT number FROM lines WHERE channel = ?1 ORDER BY number DESC LIMIT 1 OFFSET ?2)",
        channel, KEPT_LINES);
    change.commit();

    const auto push = std::make_shared<const std::string>(json::text(Push{.channel_message = line}));
    for (Client* const listener : listeners_[channel]) send(*listener, push);
    return line.message_id;
}

void Chat::check_member(const std::string& uid, const std::string& channel) {
    if (channel == channel_of(ChannelJoin::ROOM, std::string(ROOM_FOR_ALL))) return;
    const std::string groups = channel_of(ChannelJoin::GROUP, "");
    if (!channel.starts_with(groups) || !groups_.has(channel.substr(groups.size()), uid))
        throw Refusal(403, "Вы не в этом альянсе");
}

/// Each try takes time, so that whoever never pauses is soon heard no more. While more is said than the
/// others can read, those who talk take turns: networks share the time, and whoever talks from one shares its
/// part.
void Chat::check_pause(const Client& client, const std::string& channel) {
    const double now = clocks::steady();
    for (auto& [where, talk] : talk_)
        std::erase_if(talk.talkers, [now](const auto& each) { return each.second.until < now; });
    std::erase_if(talk_, [now](const auto& each) {
        return each.second.talkers.empty() && each.second.read_until < now;
    });

    auto& [talkers, read_until] = talk_[channel];
    Talker& talker = talkers.try_emplace(client.session.uid, Talker{now, client.network}).first->second;
    talker.until += LINE_TIME;
    if (talker.until > now + LINES_AHEAD) throw Refusal(429, "Слишком много сообщений");

    read_until = std::max(read_until, now) + READING_TIME;
    if (read_until < now + READERS_BEHIND) return;
    std::map<std::string_view, int> crowds;
    for (const auto& [uid, each] : talkers) ++crowds[each.network];
    const double turn = READING_TIME * static_cast<double>(crowds.size()) * crowds[talker.network];
    talker.until += std::min(turn, LONGEST_TURN);
}

std::vector<json::Raw> Chat::history(const std::string& uid, const std::string& channel, int limit) {
    check_member(uid, channel);
    std::vector<json::Raw> lines;
    Rows found = database_.ask("SELECT message FROM lines WHERE channel = ? ORDER BY number DESC LIMIT ?",
                               channel, std::clamp(limit, 1, KEPT_LINES));
    while (found.next()) lines.push_back({found.text(0)});
    return lines;
}

void Chat::notify(const std::string& uid, const Notice& notice) {
    Transaction change(database_);
    // Numbered here: SQLite would give the number of a forgotten one again.
    database_.change("INSERT INTO notices(number, account, notice) VALUES(?, ?, ?)", ++last_notice_, uid,
                     json::text(notice));
    forget_notice_like(uid, notice);
    change.commit();
    for (Client& client : clients_)
        if (client.session.uid == uid) tasks_.add(bring_notices(client));
}

/// Makes room for a notice: a day of an alliance's calls takes that of no prize. What goes out of date first
/// has to go, so that a night of them doesn't hide an attack either.
void Chat::forget_notice_like(const std::string& uid, const Notice& notice) {
    const bool is_dated = until_of(notice) > 0;
    std::vector<std::pair<std::int64_t, std::int64_t>> alike;  // until when, and number
    {
        Rows kept = database_.ask("SELECT notice, number FROM notices WHERE account = ?", uid);
        while (kept.next()) {
            Notice each;
            if (json::parse(kept.text(0), each)) continue;
            const std::int64_t until = until_of(each);
            if ((until > 0) == is_dated) alike.emplace_back(until, kept.whole(1));
        }
    }
    if (std::ssize(alike) > KEPT_NOTICES)
        database_.change("DELETE FROM notices WHERE number = ?", std::ranges::min(alike).second);
}

/// Sends what is new for a player, and forgets it once it has arrived: the socket of a phone that lost the
/// network still seems open.
Task<> Chat::bring_notices(Client& client) {
    const std::string uid = client.session.uid;
    std::int64_t last = client.last_notice;
    NoticeList waiting;
    {
        Rows found = database_.ask(
            "SELECT notice, number FROM notices WHERE account = ? AND number > ? ORDER BY number", uid, last);
        while (found.next()) {
            waiting.notifications.push_back({found.text(0)});
            last = found.whole(1);
        }
    }
    if (waiting.notifications.empty()) co_return;
    if (!client.socket.send(json::text(Push{.notifications = std::move(waiting)}))) co_return;
    client.last_notice = last;
    if (!co_await client.socket.arrived()) co_return;
    Transaction change(database_);
    database_.change("DELETE FROM notices WHERE account = ? AND number <= ?", uid, last);
    change.commit();
}

void Chat::drop(Client& client) {
    for (auto& [channel, listeners] : listeners_) std::erase(listeners, &client);
    std::erase_if(listeners_, [](const auto& each) { return each.second.empty(); });
}

void Chat::send(Client& client, SharedText text) {
    if (client.socket.send(std::move(text)) || client.socket.state() != WebSocket::State::open) return;
    logs::info("chat: {} reads too slowly", client.session.name);
    client.socket.hang_up();
}
