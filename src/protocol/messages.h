#pragma once

#include "game/fog.h"
#include "game/march/others.h"
#include "game/march/report_head.h"
#include "kingdom/field_mask.h"
#include "kingdom/map_object.h"
#include "protocol/alliance.h"
#include "protocol/season.h"

// What travels between a client and its kingdom: a JSON object each, whose key "t" tells the kind.
//
//     socket.send(message_text(PingMessage{.count = 3}));        {"t":"ping","c":3}
//     if (message_kind(text) == PingMessage::KIND) …

/// What has changed of records that the reader knows, by their keys: see `json::change`.
using RecordChanges = Written<OrderedMap<std::string, json::Raw>>;

/// The form of messages that this code speaks, and the client's build.
inline constexpr int PROTOCOL_VERSION = 4;
inline constexpr int CLIENT_BUILD = 73;

// The client's.

/// The first of a connection.
struct AuthMessage {
    static constexpr std::string_view KIND = "auth";

    std::string token;
    int protocol = 0;
    std::string version;
    int build = 0;
    std::string forest;          ///< signature of the field mask that the client has, or empty
    std::string race, name;      ///< of a new player
    bool others_parts = false;   ///< wants only what is new in `OthersMessage`,
    bool takes_changes = false;  ///< and of armies, allies and cities that it knows only what has changed

    static constexpr Fields fields{field("token", &AuthMessage::token),
                                   field("pv", &AuthMessage::protocol),
                                   field("v", &AuthMessage::version),
                                   field("ver", &AuthMessage::build),
                                   field("fm", &AuthMessage::forest),
                                   field("race", &AuthMessage::race, omit_empty),
                                   field("name", &AuthMessage::name, omit_empty),
                                   field("op", &AuthMessage::others_parts, omit_empty),
                                   field("ch", &AuthMessage::takes_changes, omit_empty)};
};

/// The password has changed: other devices have to sign in again.
struct SessionCutMessage {
    static constexpr std::string_view KIND = "sess_cut";

    std::string token;

    static constexpr Fields fields{field("token", &SessionCutMessage::token)};
};

/// One of the player's actions.
struct CallMessage {
    static constexpr std::string_view KIND = "call";

    int seq = 0;
    std::string method;
    json::Raw arguments{"[]"};

    static constexpr Fields fields{field("seq", &CallMessage::seq), field("m", &CallMessage::method),
                                   field("a", &CallMessage::arguments)};
};

/// A request of `protocol/requests.def`. It shares its numbers with the calls.
struct RequestMessage : CallMessage {
    static constexpr std::string_view KIND = "k";

    static constexpr Fields fields{field("seq", &RequestMessage::seq), field("m", &RequestMessage::method),
                                   field("a", &RequestMessage::arguments)};
};

struct PingMessage {
    static constexpr std::string_view KIND = "ping";

    int count = 0;

    static constexpr Fields fields{field("c", &PingMessage::count)};
};

// The kingdom's.

/// The map on which the player's city stands, with what he may see of it.
struct WorldMessage {
    static constexpr std::string_view KIND = "world";

    /// Where the painted land of this map is to be had.
    struct Paint {
        std::string geo, url;

        static constexpr Fields fields{field("geo", &Paint::geo), field("url", &Paint::url)};
    };

    MapName map = MapName::home;
    std::int64_t seed = 0;
    int size = 0;
    int map_v = 1;
    Written<std::vector<MapObject>> objects;
    std::int64_t now = 0;
    std::optional<std::string> forest;                  ///< digest of the field mask, where there is one
    std::optional<Written<FieldMaskPack>> forest_data;  ///< for a client that has another
    std::optional<Paint> paint;
    bool moved = false;  ///< the city stands elsewhere now

    static constexpr Fields fields{
        field("map", &WorldMessage::map),      field("seed", &WorldMessage::seed),
        field("size", &WorldMessage::size),    field("map_v", &WorldMessage::map_v),
        field("objs", &WorldMessage::objects), field("now", &WorldMessage::now),
        field("fmask", &WorldMessage::forest), field("fmask_data", &WorldMessage::forest_data),
        field("paint", &WorldMessage::paint),  field("moved", &WorldMessage::moved, omit_empty)};
};

struct FogMessage : FogNews {
    static constexpr std::string_view KIND = "fog";

    static constexpr auto fields = FogNews::fields;
};

/// The player's state. It holds for a client that has sent nothing after `seq`.
struct StateMessage {
    static constexpr std::string_view KIND = "state";

    std::int64_t now = 0;
    int seq = 0;
    Written<SaveState> state;

    static constexpr Fields fields{field("now", &StateMessage::now), field("seq", &StateMessage::seq),
                                   field("s", &StateMessage::state)};
};

/// Objects of the map that have changed, come into sight or gone.
struct ObjectsMessage {
    static constexpr std::string_view KIND = "objs";

    Written<std::vector<MapObject>> updated;
    RecordChanges changed;  ///< of objects that the client knows, by id
    std::vector<Id> removed;
    std::int64_t now = 0;

    static constexpr Fields fields{
        field("upd", &ObjectsMessage::updated), field("chg", &ObjectsMessage::changed, omit_empty),
        field("del", &ObjectsMessage::removed), field("now", &ObjectsMessage::now)};
};

/// What is new in a fight that a client knows.
struct FightNews {
    std::string fight;  ///< its `fight_key`
    std::vector<BattleFrame> frames;
    std::vector<BattleEvent> events;
    bool over = false;  ///< the fight is no longer `live`

    static constexpr Fields fields{
        field("id", &FightNews::fight), field("frames", &FightNews::frames, omit_empty),
        field("events", &FightNews::events, omit_empty), field("over", &FightNews::over, omit_empty)};
};

/// Others' armies and fights, and the player's alliance. Usually it is all of that. A client that has asked
/// for parts gets what is new or has changed, and the keys of what has gone.
struct OthersMessage {
    static constexpr std::string_view KIND = "others";

    bool is_part = false;
    Written<std::vector<OtherMarch>> marches;
    Written<std::vector<FightView>> fights;
    std::optional<Written<AllianceView>> alliance;  ///< absent: as before
    std::int64_t now = 0;

    // Only in parts.
    RecordChanges changed_marches;  ///< that the client knows, by their keys
    std::vector<std::string> gone_marches, gone_fights;
    Written<std::vector<FightNews>> fight_news;

    static constexpr Fields fields{field("part", &OthersMessage::is_part, omit_empty),
                                   field("m", &OthersMessage::marches),
                                   field("f", &OthersMessage::fights),
                                   field("al", &OthersMessage::alliance),
                                   field("now", &OthersMessage::now),
                                   field("m_chg", &OthersMessage::changed_marches, omit_empty),
                                   field("m_del", &OthersMessage::gone_marches, omit_empty),
                                   field("f_del", &OthersMessage::gone_fights, omit_empty),
                                   field("f_add", &OthersMessage::fight_news, omit_empty)};
};

/// Under which key a client finds a march or a fight again: "u77:m5" and "u77:k12:1040".
std::string march_key(const OtherMarch& march);
std::string fight_key(const FightView& fight);

/// The answer to a call.
struct AckMessage {
    static constexpr std::string_view KIND = "ack";

    int seq = 0;
    bool ok = true;
    std::string text, err;
    std::optional<json::Raw> got;

    static constexpr Fields fields{field("seq", &AckMessage::seq), field("ok", &AckMessage::ok),
                                   field("text", &AckMessage::text, omit_empty),
                                   field("err", &AckMessage::err, omit_empty),
                                   field("got", &AckMessage::got)};
};

/// The answer to a request.
struct RequestAckMessage {
    static constexpr std::string_view KIND = "kack";

    int seq = 0;
    json::Raw result;

    static constexpr Fields fields{field("seq", &RequestAckMessage::seq),
                                   field("res", &RequestAckMessage::result)};
};

struct ToastMessage {
    static constexpr std::string_view KIND = "toast";

    std::string text;
    std::int64_t now = 0;    ///< older kingdoms don't say
    std::int64_t until = 0;  ///< afterwards it needs no telling any more; 0: it always does

    static constexpr Fields fields{field("text", &ToastMessage::text),
                                   field("now", &ToastMessage::now, omit_empty),
                                   field("until", &ToastMessage::until, omit_empty)};
};

/// News of the player's alliance, shown among its chat.
struct FeedMessage {
    static constexpr std::string_view KIND = "al_feed";

    std::string text;
    std::int64_t now = 0;

    static constexpr Fields fields{field("text", &FeedMessage::text), field("now", &FeedMessage::now)};
};

struct HeadsMessage {
    static constexpr std::string_view KIND = "reports_head";

    int version = 0;
    std::vector<ReportHeader> heads;  ///< the newest first

    static constexpr Fields fields{field("rv", &HeadsMessage::version), field("list", &HeadsMessage::heads)};
};

struct ReportMessage {
    static constexpr std::string_view KIND = "report";

    int version = 0;
    ReportHeader head;
    Written<Report> report;

    static constexpr Fields fields{field("rv", &ReportMessage::version), field("head", &ReportMessage::head),
                                   field("rep", &ReportMessage::report)};
};

struct PongMessage {
    static constexpr std::string_view KIND = "pong";

    std::int64_t now = 0;
    int count = 0;

    static constexpr Fields fields{field("now", &PongMessage::now), field("c", &PongMessage::count)};
};

/// A new player has to choose his people first.
struct NeedRaceMessage {
    static constexpr std::string_view KIND = "need_race";
    static constexpr Fields<> fields{};
};

struct OldClientMessage {
    static constexpr std::string_view KIND = "old_client";

    std::string url;
    int least = 0, build = 0;

    static constexpr Fields fields{field("url", &OldClientMessage::url),
                                   field("min", &OldClientMessage::least),
                                   field("ver", &OldClientMessage::build)};
};

struct KickedMessage {
    static constexpr std::string_view KIND = "kicked";

    std::string why;  ///< "other_device" or "password"

    static constexpr Fields fields{field("why", &KickedMessage::why)};
};

struct ErrorMessage {
    static constexpr std::string_view KIND = "error";

    std::string text, code;

    static constexpr Fields fields{field("text", &ErrorMessage::text),
                                   field("code", &ErrorMessage::code, omit_empty)};
};

/// The kind of a message; empty when there is none. The view is one into the text.
std::string_view message_kind(std::string_view text);

template <class Message>
std::string message_text(const Message& message) {
    json::Writer out(Form::wire);
    out.raw("{\"t\":\"");
    out.raw(Message::KIND);
    out.raw('"');
    const std::string fields = json::text(message, Form::wire);
    if (fields.size() > 2) out.raw(',');
    out.raw(std::string_view(fields).substr(1));
    return out.take();
}
