#include "backend/chat.h"

#include <gtest/gtest.h>

#include <list>

#include "stand.h"
#include "tests/base/own_time.h"
#include "tests/wire/raw_peer.h"

namespace {

/// What a client understands of the messages that reach it.
struct Heard {
    struct Channel {
        std::string id;
        static constexpr Fields fields{field("id", &Channel::id)};
    };
    struct Notices {
        std::vector<Notice> notifications;
        static constexpr Fields fields{field("notifications", &Notices::notifications)};
    };
    std::string cid;
    std::optional<Channel> channel;
    std::optional<ChannelMessage> channel_message;
    std::optional<Notices> notifications;
    std::optional<json::Raw> pong, error;
    static constexpr Fields fields{field("cid", &Heard::cid),
                                   field("channel", &Heard::channel),
                                   field("channel_message", &Heard::channel_message),
                                   field("notifications", &Heard::notifications),
                                   field("pong", &Heard::pong),
                                   field("error", &Heard::error)};
};

struct Talker {
    Stand& stand;
    WebSocket socket;

    Talker(Stand& stand, const std::string& token)
        : stand(stand),
          socket(stand.wire, "ws://127.0.0.1:" + std::to_string(stand.backend.port()) +
                                 "/ws?lang=ru&status=true&format=json&token=" + token) {
        run_until(stand.wire, [&] { return socket.state() != WebSocket::State::connecting; });
    }

    Heard next() {
        std::optional<std::string> text;
        run_until(stand.wire, [&] { return (text = socket.take()) || is_closed(); });
        return parsed<Heard>(text.value_or("{}"));
    }
    bool is_closed() const { return socket.state() == WebSocket::State::closed; }

    Heard join(const std::string& target, int type) {
        socket.send(R"({"cid":"7","channel_join":{"target":")" + target + R"(","type":)" +
                    std::to_string(type) + R"(,"persistence":true,"hidden":false}})");
        return next();
    }
    void say(const std::string& channel, const std::string& content) {
        socket.send(R"({"cid":"8","channel_message_send":{"channel_id":")" + channel + R"(","content":)" +
                    json::text(content) + "}}");
    }
};

const std::string LINE = R"({"text":"Привет","name":"Герой","tag":""})";

struct History {
    std::vector<ChannelMessage> messages;
    static constexpr Fields fields{field("messages", &History::messages)};
};

struct GroupList {
    std::vector<Group> groups;
    static constexpr Fields fields{field("groups", &GroupList::groups)};
};

/// The id of a new group.
std::string found(Stand& stand, const Stand::Player& by, const std::string& name, const std::string& tag) {
    const std::string wish = R"({"name":")" + name + R"(","tag":")" + tag + R"("})";
    const HttpResult answer = stand.ask("POST", "/v2/rpc/alliance_create", json::text(wish), by.token);
    return answer.status == 200 ? parsed<Group>(answer.body).id : answer.body;
}

int change(Stand& stand, const Stand::Player& player, const std::string& group, const std::string& how) {
    return stand.ask("POST", "/v2/group/" + group + "/" + how, "{}", player.token).status;
}

}  // namespace

TEST(Chat, brings_lines_to_all_and_keeps_them) {
    Stand stand;
    const Stand::Player first = stand.sign_up("first"), second = stand.sign_up("second");
    Talker one(stand, first.token), two(stand, second.token);
    const Heard joined = one.join("world", 1);
    EXPECT_EQ(joined.cid, "7");
    ASSERT_TRUE(joined.channel);
    const std::string channel = joined.channel->id;
    EXPECT_EQ(two.join("world", 1).channel->id, channel);

    one.say(channel, LINE);
    const Heard heard = two.next();
    ASSERT_TRUE(heard.channel_message);
    EXPECT_EQ(heard.channel_message->content, LINE);
    EXPECT_EQ(heard.channel_message->sender_id, first.uid);
    EXPECT_EQ(heard.channel_message->username, "first");
    EXPECT_EQ(heard.channel_message->channel_id, channel);
    EXPECT_EQ(one.next().channel_message->message_id, heard.channel_message->message_id) << "the echo";
    EXPECT_EQ(one.next().cid, "8");

    two.say(channel, R"({"text":"2"})");
    two.next();
    const auto history = parsed<History>(
        stand.ask("GET", "/v2/channel/" + channel + "?limit=30&forward=false", "", second.token).body);
    ASSERT_EQ(history.messages.size(), 2u);
    EXPECT_EQ(history.messages[0].username, "second") << "newest first";
    EXPECT_EQ(history.messages[1].content, LINE);
}

TEST(Chat, refuses_what_it_would_not_do) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    Talker talker(stand, player.token);
    for (const char* const wish : {R"("persistence":false)", R"("hidden":true)"}) {
        talker.socket.send(R"({"cid":"1","channel_join":{"target":"world","type":1,)" + std::string(wish) +
                           "}}");
        EXPECT_TRUE(talker.next().error) << wish;
    }
    const std::string history = "/v2/channel/" + talker.join("world", 1).channel->id;
    EXPECT_EQ(stand.ask("GET", history + "?forward=true", "", player.token).status, 400);
}

TEST(Chat, a_group_is_closed_to_others) {
    Stand stand;
    const Stand::Player founder = stand.sign_up("founder"), friendly = stand.sign_up("friendly"),
                        stranger = stand.sign_up("stranger");
    const std::string group = found(stand, founder, "Белые Волки", "ВОЛК");
    EXPECT_EQ(change(stand, friendly, group, "join"), 200);

    Talker inside(stand, founder.token), also(stand, friendly.token), outside(stand, stranger.token);
    const std::string channel = inside.join(group, 3).channel->id;
    ASSERT_TRUE(also.join(group, 3).channel);
    const auto history = [&](const Stand::Player& player) {
        return stand.ask("GET", "/v2/channel/" + channel + "?limit=30", "", player.token).status;
    };
    EXPECT_TRUE(outside.join(group, 3).error);
    outside.say(channel, LINE);
    EXPECT_TRUE(outside.next().error);
    EXPECT_EQ(history(stranger), 403);
    EXPECT_EQ(history(friendly), 200);

    EXPECT_EQ(change(stand, friendly, group, "leave"), 200);
    EXPECT_EQ(history(friendly), 403);
    inside.say(channel, LINE);
    ASSERT_TRUE(inside.next().channel_message);
    also.say(channel, LINE);
    EXPECT_TRUE(also.next().error) << "and no line of the others before";
}

TEST(Chat, a_flood_holds_up_only_its_sender) {
    Stand stand;
    const Stand::Player loud = stand.sign_up("loud"), quiet = stand.sign_up("quiet");
    Talker talker(stand, quiet.token);
    const std::string channel = talker.join("world", 1).channel->id;
    std::list<Talker> floods;  // all that he may have
    for (int i = 0; i < 4; ++i) floods.emplace_back(stand, loud.token).join("world", 1);
    for (Talker& flood : floods)
        for (int i = 0; i < 1000; ++i) flood.say(channel, LINE);
    for (Talker& flood : floods) run_until(stand.wire, [&] { return flood.socket.unsent() == 0; });
    talker.say(channel, LINE);
    int before = 0;
    while (talker.next().channel_message->username != "quiet") ASSERT_LT(++before, 20);
}

TEST(Chat, a_crowd_that_talks_without_pause_leaves_others_their_peace) {
    constexpr int CROWD = 30, SECONDS = 60;
    const OwnTime time(1'800'000'000);
    Stand stand;
    Talker quiet(stand, stand.sign_up("quiet").token);
    const std::string channel = quiet.join("world", 1).channel->id;
    std::list<Talker> crowd;
    for (int i = 0; i < CROWD; ++i)
        crowd.emplace_back(stand, stand.sign_up("loud" + std::to_string(i)).token);
    int heard = 0;
    for (int second = 0; second < SECONDS; ++second) {
        time.pass(1);
        for (Talker& loud : crowd) loud.say(channel, LINE);
        for (Talker& loud : crowd) loud.next();
        quiet.socket.send(R"({"cid":"9","ping":{}})");
        while (!quiet.next().pong) ++heard;
    }
    EXPECT_GT(heard, SECONDS);
    EXPECT_LT(heard, 3 * SECONDS);
    quiet.say(channel, LINE);
    EXPECT_TRUE(quiet.next().channel_message) << "and they can say something";
}

TEST(Chat, a_whole_alliance_answers_at_once) {
    const OwnTime time(1'800'000'000);
    Stand stand;
    const std::string channel = Talker(stand, stand.sign_up("leader").token).join("world", 1).channel->id;
    std::list<Talker> allies;
    for (int i = 0; i < 50; ++i) allies.emplace_back(stand, stand.sign_up("ally" + std::to_string(i)).token);
    for (int line = 0; line < 2; ++line) {
        for (Talker& ally : allies) ally.say(channel, LINE);
        for (Talker& ally : allies) EXPECT_FALSE(ally.next().error);
        time.pass(3);
    }
}

TEST(Chat, survives_what_is_no_envelope) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    Talker talker(stand, player.token);
    const std::string channel = talker.join("world", 1).channel->id;
    for (const std::string& nonsense :
         {std::string("nonsense"), std::string(1000, '['), std::string("{}"), std::string("[]"),
          std::string(R"({"cid":"1","channel_join":{"target":"another","type":1}})"),
          std::string(R"({"cid":"1","channel_join":{"target":"world","type":99999999999}})")}) {
        talker.socket.send(nonsense);
        EXPECT_TRUE(talker.next().error) << nonsense;
    }
    for (const std::string& content :
         {std::string("no object"), std::string("[]"), std::string(5000, ' ') + "{}",
          std::string(R"({"text":"Раз\nдва"})"), R"({"text":")" + std::string(201, 'x') + R"("})"}) {
        talker.say(channel, content);
        EXPECT_TRUE(talker.next().error);
    }
    EXPECT_TRUE(talker.join("world", 1).channel);

    EXPECT_TRUE(Talker(stand, "a.b.c").is_closed()) << "without a token it never opens";
}

TEST(Chat, a_player_has_few_sockets) {
    Stand stand({.server = {.connections = 8}});
    const Stand::Player greedy = stand.sign_up("greedy"), another = stand.sign_up("another");
    std::list<Talker> talkers;
    for (int i = 0; i < 20; ++i) EXPECT_FALSE(talkers.emplace_back(stand, greedy.token).is_closed()) << i;
    run_until(stand.wire, [&] { return std::next(talkers.begin(), 15)->is_closed(); });
    EXPECT_TRUE(talkers.back().join("world", 1).channel);

    talkers.emplace_back(stand, another.token);
    talkers.emplace_back(stand, another.token);
    EXPECT_TRUE(Talker(stand, another.token).is_closed()) << "the rest is for requests";
    EXPECT_EQ(stand.rpc("ks_save", R"({"items":[{"uid":"a","state":1}]})").body, R"({"ok":true,"n":1})");
    EXPECT_EQ(stand.authenticate("greedy", "password", false).status, 200);
}

TEST(Chat, drops_what_a_closed_socket_had_queued) {
    const OwnTime time(1'800'000'000);
    Stand stand;
    const Stand::Player loud = stand.sign_up("loud"), quiet = stand.sign_up("quiet");
    Talker flood(stand, loud.token), talker(stand, quiet.token);
    const std::string channel = talker.join("world", 1).channel->id;
    for (int i = 0; i < 200; ++i) flood.say(channel, LINE);
    run_until(stand.wire, [&] { return flood.socket.unsent() == 0; });
    flood.socket.hang_up();
    int lines = 0;
    for (int seconds = 0; seconds < 30; ++seconds) {
        time.pass(1);
        talker.socket.send(R"({"cid":"9","ping":{}})");
        while (!talker.next().pong) ++lines;
    }
    EXPECT_GT(lines, 0);
    EXPECT_LT(lines, 20) << "ten at once, and one a second until the backend knows";
}

TEST(Chat, tells_players_now_or_when_they_come) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const auto notify = [&](const std::string& text) {
        return stand.rpc("ks_notify", R"({"uid":")" + player.uid + R"(","subject":")" + text +
                                          R"(","content":{"text":"x"},"code":1})");
    };
    EXPECT_EQ(notify("Пока вас не было").body, R"({"ok":true})");
    Talker talker(stand, player.token);
    const Notice missed = talker.next().notifications->notifications.at(0);
    EXPECT_EQ(missed.subject, "Пока вас не было");
    EXPECT_EQ(missed.content, R"({"text":"x"})");
    notify("Сейчас");
    EXPECT_EQ(talker.next().notifications->notifications.at(0).subject, "Сейчас");

    Talker again(stand, player.token);
    EXPECT_TRUE(again.join("world", 1).channel) << "what was told is told once";
    stand.ask("POST", "/v2/session/logout", "{}", player.token);
    run_until(stand.wire, [&] { return talker.is_closed() && again.is_closed(); });
}

TEST(Chat, keeps_a_notice_until_it_has_arrived) {
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const auto notify = [&](const std::string& text) {
        stand.rpc("ks_notify", R"({"uid":")" + player.uid + R"(","subject":")" + text + R"(","content":{}})");
    };
    RawPeer phone(stand.backend.port());  // it loses the network
    phone.send("GET /ws?token=" + player.token +
               " HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
               "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n");
    run_until(stand.wire, [&] { return phone.listen() && phone.received.ends_with("\r\n\r\n"); });
    notify("Набег");
    run_until(stand.wire,
              [&] { return phone.listen() && phone.received.find("Набег") != std::string::npos; });

    const auto notices = [](const Heard& heard) {
        std::string subjects;
        for (const Notice& notice : heard.notifications->notifications) subjects += notice.subject + " ";
        return subjects;
    };
    Talker back(stand, player.token);
    EXPECT_EQ(notices(back.next()), "Набег ");
    run(stand.wire, stand.wire.pause(0.05));
    notify("Победа");
    EXPECT_EQ(notices(back.next()), "Победа ");
    run(stand.wire, stand.wire.pause(0.05));
    EXPECT_TRUE(Talker(stand, player.token).join("world", 1).channel) << "told once";
}

TEST(Chat, forgets_no_prize_for_a_day_of_calls) {
    constexpr int MANY = 30;
    Stand stand;
    const Stand::Player player = stand.sign_up("hero");
    const auto notify = [&](const std::string& text, const std::string& content) {
        stand.rpc("ks_notify",
                  R"({"uid":")" + player.uid + R"(","subject":")" + text + R"(","content":)" + content + "}");
    };
    notify("Приз", R"({"text":"Приз"})");
    notify("Набег", R"({"text":"Набег","until":1800080000})");
    for (int i = 0; i < MANY; ++i) notify("Сбор", R"({"text":"Сбор","until":1800000000})");
    Talker talker(stand, player.token);
    const std::vector<Notice> missed = talker.next().notifications->notifications;
    EXPECT_EQ(missed[0].subject, "Приз");
    EXPECT_EQ(missed[1].subject, "Набег") << "the calls are over long before";
    EXPECT_LT(missed.size(), MANY);
}

/// What a client does in one visit, in its order.
TEST(Chat, serves_a_whole_visit) {
    Stand stand;
    const std::string group = found(stand, stand.sign_up("founder"), "Белые Волки", "ВОЛК");
    stand.sign_up("hero");
    Stand::Player hero = Stand::player(stand.authenticate("hero", "password", false));
    hero = Stand::player(
        stand.ask("POST", "/v2/account/session/refresh", R"({"token":")" + hero.refresh_token + R"("})"));
    EXPECT_EQ(change(stand, hero, group, "join"), 200);

    Talker talker(stand, hero.token);
    const std::string channel = talker.join(group, 3).channel->id;
    talker.say(channel, LINE);
    EXPECT_EQ(talker.next().channel_message->content, LINE);
    EXPECT_EQ(talker.next().cid, "8");
    talker.socket.send(R"({"cid":"9","ping":{}})");
    const Heard answer = talker.next();
    EXPECT_EQ(answer.cid, "9");
    EXPECT_EQ(answer.pong->text, "{}");

    stand.rpc("ks_notify", R"({"uid":")" + hero.uid + R"(","subject":"Набег","content":{"text":"Набег"}})");
    const Notice notice = talker.next().notifications->notifications.at(0);
    EXPECT_EQ(notice.subject, "Набег");
    EXPECT_EQ(notice.content, R"({"text":"Набег"})");
}

TEST(Groups, are_founded_found_joined_and_left) {
    Stand stand;
    const Stand::Player first = stand.sign_up("first"), second = stand.sign_up("second");
    for (const auto& [name, tag] :
         {std::pair("Во", "ВО"), std::pair("Волки!", "ВО"), std::pair(" Волки", "ВО"),
          std::pair("Волки", "В"), std::pair("Волки", "ВОЛКИ")})
        EXPECT_NE(found(stand, first, name, tag).find("message"), std::string::npos) << name << tag;
    const std::string wolves = found(stand, first, "Белые Волки", "ВОЛК");
    EXPECT_NE(found(stand, second, "белые волки", "НЕТ").find("уже есть"), std::string::npos);
    EXPECT_NE(found(stand, first, "Другой", "ДРУГ").find("уже в альянсе"), std::string::npos);
    const std::string bears = found(stand, second, "Медведи", "МЕД");

    const auto list = [&](const std::string& query) {
        return parsed<GroupList>(stand.ask("GET", "/v2/group?limit=30" + query, "", first.token).body).groups;
    };
    EXPECT_EQ(list("").size(), 2u);
    ASSERT_EQ(list("&name=" + http::encode("бел") + "%").size(), 1u);
    EXPECT_EQ(list("&name=" + http::encode("бел") + "%")[0].metadata, R"({"tag":"ВОЛК"})");

    EXPECT_EQ(change(stand, second, wolves, "join"), 400) << "one at a time";
    EXPECT_EQ(change(stand, second, bears, "leave"), 200);
    EXPECT_EQ(list("").size(), 1u) << "nobody is left in it";
    EXPECT_EQ(change(stand, second, bears, "join"), 404);
    EXPECT_EQ(change(stand, second, wolves, "join"), 200);
    EXPECT_EQ(list("")[0].edge_count, 2);

    const auto member = [&](const Stand::Player& player) {
        return stand.rpc("ks_member", R"({"uid":")" + player.uid + R"(","gid":")" + wolves + R"("})").body;
    };
    EXPECT_EQ(member(second), R"({"ok":true,"tag":"ВОЛК","name":"Белые Волки"})");
    EXPECT_EQ(change(stand, first, wolves, "leave"), 200);
    EXPECT_TRUE(member(first).starts_with(R"({"ok":false)"));
    const std::string own =
        stand.ask("GET", "/v2/user/" + second.uid + "/group?limit=5", "", second.token).body;
    EXPECT_NE(own.find(R"("state":0)"), std::string::npos) << "who stays leads it: " << own;
    EXPECT_EQ(stand.ask("GET", "/v2/user/" + second.uid + "/group?limit=5", "", first.token).status, 403);
}

TEST(Groups, are_full_at_fifty) {
    TemporaryFolder folder;
    Database database(folder.path + "/db");
    Groups groups(database);
    const std::string group = groups.found("0", "Белые Волки", "ВОЛК").id;
    for (int i = 1; i < 50; ++i) groups.join(std::to_string(i), group);
    EXPECT_ANY_THROW(groups.join("50", group));
    EXPECT_EQ(groups.of("7")->group.edge_count, 50);
    EXPECT_FALSE(groups.of("50"));
}
