#include "net/chat_rooms.h"

#include <algorithm>

#include "base/log.h"
#include "base/text.h"
#include "game/progress/ruler_name.h"
#include "protocol/alliance.h"

namespace {

constexpr std::size_t KEPT = 100;
constexpr int LOADED = 30;

struct Content {
    std::string text, name, tag;
    static constexpr Fields fields{field("text", &Content::text), field("name", &Content::name),
                                   field("tag", &Content::tag)};
};
/// What goes to the backend.
struct Sent {
    std::string number;
    std::optional<ChannelJoin> join;
    std::optional<ChannelSend> say;
    static constexpr Fields fields{field("cid", &Sent::number), field("channel_join", &Sent::join),
                                   field("channel_message_send", &Sent::say)};
};

struct Channel {
    std::string id;
    static constexpr Fields fields{field("id", &Channel::id)};
};
struct Notice {
    std::string subject;
    std::string content;  ///< a JSON text, too
    static constexpr Fields fields{field("subject", &Notice::subject), field("content", &Notice::content)};
};
struct Notices {
    std::vector<Notice> list;
    static constexpr Fields fields{field("notifications", &Notices::list)};
};
/// What comes from it.
struct Received {
    std::string number;
    std::optional<Channel> channel;
    std::optional<ChannelMessage> line;
    std::optional<Notices> notices;
    static constexpr Fields fields{field("cid", &Received::number), field("channel", &Received::channel),
                                   field("channel_message", &Received::line),
                                   field("notifications", &Received::notices)};
};
struct History {
    std::vector<ChannelMessage> lines;  ///< the newest first
    static constexpr Fields fields{field("messages", &History::lines)};
};

}  // namespace

void ChatRooms::open() {
    if (open_.done()) open_ = stay_open();
}

void ChatRooms::close() {
    open_.end();
    loading_.clear();
    joining_.clear();
    for (Room& room : rooms_) room.channel.clear();
    if (socket_) socket_->close();
    socket_.reset();
}

void ChatRooms::clear() {
    close();
    for (Room& room : rooms_) room.lines.clear();
    room_of(ChatRoom::alliance).target.clear();
    notes_.clear();
}

bool ChatRooms::is_joined(ChatRoom room) const {
    return socket_ && socket_->state() == WebSocket::State::open && !room_of(room).channel.empty();
}

Task<> ChatRooms::stay_open() {
    for (std::size_t tries = 0;; ++tries) {
        auto renewing = account_.renew();
        const Account::Session session = co_await std::move(renewing);
        if (session == Account::Session::over) co_return;
        if (session == Account::Session::good) {
            socket_.emplace(wire_, host_.chat(account_.token()));
            while (socket_->state() == WebSocket::State::connecting) co_await socket_->news();
            if (socket_->state() == WebSocket::State::open) {
                tries = 0;
                auto listening = listen();
                co_await std::move(listening);
            }
            logs::info("NET чат закрыт: {}", socket_->end_reason());
            for (Room& room : rooms_) room.channel.clear();
            changed(ChatRoom::world);
        }
        auto pause = wire_.pause(retry_pause(tries));
        co_await std::move(pause);
    }
}

Task<> ChatRooms::listen() {
    loading_.clear();  // each would go on until it has an answer
    joining_.clear();
    for (const ChatRoom room : {ChatRoom::world, ChatRoom::alliance}) join(room);
    opened();
    for (;;) {
        while (const auto text = socket_->take()) take(*text);
        if (socket_->state() == WebSocket::State::closed) co_return;
        co_await socket_->news();
    }
}

void ChatRooms::enter_alliance(const std::string& group) {
    Room& room = room_of(ChatRoom::alliance);
    if (room.target == group) return;
    room = {group, {}, {}};
    notes_.forget(ChatRoom::alliance);
    std::erase_if(joining_, [](const auto& waiting) { return waiting.second == ChatRoom::alliance; });
    join(ChatRoom::alliance);
    changed(ChatRoom::alliance);
}

void ChatRooms::join(ChatRoom room) {
    if (!socket_ || socket_->state() != WebSocket::State::open || room_of(room).target.empty()) return;
    const int type = room == ChatRoom::world ? ChannelJoin::ROOM : ChannelJoin::GROUP;
    const Sent envelope{
        std::to_string(++envelopes_), ChannelJoin{.target = room_of(room).target, .type = type}, {}};
    joining_.emplace_back(envelope.number, room);
    socket_->send(json::text(envelope, Form::wire));
}

void ChatRooms::take(const std::string& text) {
    Received received;
    if (json::parse(text, received, {.form = Form::wire})) return;
    if (received.channel) {
        const auto waiting =
            std::ranges::find(joining_, received.number, &std::pair<std::string, ChatRoom>::first);
        if (waiting == joining_.end()) return;
        const ChatRoom room = waiting->second;
        joining_.erase(waiting);
        room_of(room).channel = received.channel->id;
        loading_.add(load_history(room));
    } else if (received.line) {
        for (const ChatRoom room : {ChatRoom::world, ChatRoom::alliance})
            if (!room_of(room).channel.empty() && room_of(room).channel == received.line->channel_id)
                return add(room, line_of(*received.line));
    } else if (received.notices) {
        std::vector<WaitingWords::Word> words;
        for (const Notice& notice : received.notices->list) {
            WaitingWords::Word& word = words.emplace_back();
            if (json::parse(notice.content, word, {.form = Form::wire})) word = {};
            word.text = chat_line(notice.subject);
        }
        noticed(words);
    }
}

Task<> ChatRooms::load_history(ChatRoom room) {
    const std::string channel = room_of(room).channel;
    BackendAnswer answer = BackendAnswer::lost();
    for (std::size_t tries = 0; answer.is_lost(); ++tries) {
        if (tries > 0) {
            auto pause = wire_.pause(retry_pause(tries - 1));
            co_await std::move(pause);
        }
        auto asked = account_.ask("GET", "/v2/channel/" + http::encode(channel) +
                                             "?limit=" + std::to_string(LOADED) + "&forward=false");
        answer = co_await std::move(asked);
        if (room_of(room).channel != channel) co_return;
    }
    if (!answer.ok()) co_return;

    // What was said meanwhile has come by itself.
    std::vector<ChatMessage> lines;
    for (const ChannelMessage& line : answer.read<History>().lines) lines.push_back(line_of(line));
    std::ranges::reverse(lines);
    for (ChatMessage& line : room_of(room).lines)
        if (line.id.empty() || std::ranges::find(lines, line.id, &ChatMessage::id) == lines.end())
            lines.push_back(std::move(line));
    std::ranges::stable_sort(lines, {}, &ChatMessage::time);
    if (lines.size() > KEPT) lines.erase(lines.begin(), lines.end() - KEPT);
    room_of(room).lines = std::move(lines);
    notes_.loaded(room, room_of(room).lines);
    changed(room);
}

void ChatRooms::add(ChatRoom room, ChatMessage line) {
    std::vector<ChatMessage>& lines = room_of(room).lines;
    if (!line.id.empty() && std::ranges::find(lines, line.id, &ChatMessage::id) != lines.end()) return;
    notes_.heard(room, line);
    lines.push_back(std::move(line));
    if (lines.size() > KEPT) lines.erase(lines.begin());
    changed(room);
}

/// A line names its sender, but anybody could write any name into it: what the kingdom knows counts.
ChatMessage ChatRooms::line_of(const ChannelMessage& line) const {
    Content content;
    if (json::parse(line.content, content, {.form = Form::wire})) content = {};
    // Its sender's client need not be ours.
    Ruler ruler{text::one_line(content.name, RULER_NAME_MAX),
                text::one_line(content.tag, LONGEST_ALLIANCE_TAG)};
    if (const auto known = directory_.ruler(line.sender_id))
        ruler = *known;
    else if (directory_.is_taken(ruler.name))
        ruler = {};
    const std::string login = text::one_line(line.username, RULER_NAME_MAX);
    return {.text = chat_line(content.text),
            .name = login.empty() ? "?" : login,
            .ruler = ruler.name,
            .time = line.create_time,
            .mine = !line.sender_id.empty() && line.sender_id == account_.uid().text(),
            .id = line.message_id,
            .uid = line.sender_id,
            .tag = ruler.tag};
}

bool ChatRooms::say(ChatRoom room, const std::string& text, const Ruler& as, std::int64_t now) {
    const Content content{chat_line(text), as.name, as.tag};
    if (content.text.empty() || !is_joined(room)) return false;
    const Sent envelope{std::to_string(++envelopes_),
                        {},
                        ChannelSend{room_of(room).channel, json::text(content, Form::wire)}};
    if (!socket_->send(json::text(envelope, Form::wire))) return false;
    notes_.said(room, content.text, now);
    return true;
}

void ChatRooms::tell(const std::string& text, std::string time) {
    add(ChatRoom::alliance,
        {.text = text, .name = "Альянс", .ruler = "Альянс", .time = std::move(time), .system = true});
}
