#include <gtest/gtest.h>

#include <list>

#include "base/log.h"
#include "server/services/meetings.h"
#include "tests/base/own_time.h"
#include "tests/kingdom/tables.h"
#include "tests/server/phone.h"
#include "tests/wire/raw_peer.h"

// Whoever does what no client would do harms only himself.

namespace {

struct Case {
    const char* what;
    std::function<void(OpenKingdom&, const std::function<void()>& others_play)> harm;
};

void flood(OpenKingdom& kingdom, const std::function<void()>& others_play, const std::string& text) {
    Phone phone(kingdom, "mallory");
    for (int round = 0; round < 20; ++round) {
        for (int i = 0; i < 500; ++i) phone.socket.send(text);
        others_play();
        while (phone.socket.take()) {
        }
    }
}

const std::string HANDSHAKE =
    "GET / HTTP/1.1\r\nHost: x\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
    "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";

}  // namespace

TEST(Gate, lets_nobody_hurt_others) {
    const std::string call = message_text(CallMessage{1, "start_upgrade", json::Raw{R"(["farm"])"}});
    const Case cases[] = {
        {"nonsense",
         [](auto& kingdom, const auto& others_play) {
             Phone phone(kingdom, "mallory");
             const std::string brackets(10'000, '[');
             for (const std::string& text :
                  {std::string("hello"), std::string("[]"), std::string(R"({"t":"call"})"), brackets,
                   R"({"t":"call","seq":2,"m":"start_upgrade","a":)" + brackets,
                   R"({"t":"call","seq":3,"m":"send_march","a":[")" + brackets +
                       R"(",{"infantry:1":1e300}]})",
                   std::string(R"({"t":"k","seq":-5,"m":"rename","a":[5]})")})
                 phone.socket.send(text);
             others_play();
             phone.send(PingMessage{7});
             EXPECT_EQ(phone.template next<PongMessage>().count, 7);  // he goes on as before
         }},
        {"a message of 100 MB",
         [](auto& kingdom, const auto& others_play) {
             RawPeer peer(kingdom.gate.port());
             peer.send(HANDSHAKE);
             kingdom.run([&] { return peer.listen() && !peer.received.empty(); });
             // The head of a frame that long, and as much of it as anybody takes.
             peer.send(std::string("\x81\xff\0\0\0\0\x06\x40\0\0\0\0\0\0", 14));
             const std::string piece(1 << 20, 'x');
             for (int i = 0; i < 100 && peer.send(piece) >= 0; ++i) others_play();
             EXPECT_LT(peer.send(piece), 0);
         }},
        {"calls without pause", [&](auto& kingdom, const auto& play) { flood(kingdom, play, call); }},
        {"sign-ins without pause",
         [&](auto& kingdom, const auto& play) {
             flood(kingdom, play, message_text(Phone::auth("mallory")));
         }},
        {"never reads",
         [&](auto& kingdom, const auto& others_play) {
             Phone phone(kingdom, "mallory");
             for (int i = 0; i < 100; ++i) {
                 kingdom.realm.messaged("mallory", std::string(1 << 20, 'x'));
                 others_play();
             }
         }},
        {"opens sockets and says nothing",
         [&](auto& kingdom, const auto& others_play) {
             std::list<RawPeer> peers;
             for (int i = 0; i < 3000; ++i) {
                 peers.emplace_back(kingdom.gate.port()).send(HANDSHAKE);
                 if (i % 100 == 0) others_play();
             }
             Phone late(kingdom, "boris");
             EXPECT_TRUE(late.call("collect_all", "[]").ok);
         }},
    };
    logs::set_level(logs::Level::error);
    for (const auto& [what, harm] : cases) {
        SCOPED_TRACE(what);
        OpenKingdom kingdom;
        Phone anna(kingdom, "anna");
        double longest = 0;
        harm(kingdom, [&] {
            const double start = clocks::steady();
            EXPECT_TRUE(anna.call("collect_all", "[]").ok);
            longest = std::max(longest, clocks::steady() - start);
        });
        EXPECT_LT(longest, 1) << "in the slow build of the tests, on a busy machine";
    }
    logs::set_level(logs::Level::info);
}

TEST(Gate, hears_little_of_those_who_have_not_entered) {
    constexpr int WORDS = 50;
    const OwnTime time(OpenKingdom::START);
    OpenKingdom kingdom;
    Phone anna(kingdom, "anna"), stranger(kingdom);
    for (int i = 0; i < WORDS; ++i) stranger.send(PingMessage{i});
    for (int i = 0; i < WORDS; ++i) {
        anna.send(PingMessage{i});
        anna.next<PongMessage>();
    }
    int heard = 0;
    while (stranger.socket.take()) ++heard;
    EXPECT_GE(heard, 5);
    EXPECT_LT(heard, WORDS / 2);
}

TEST(Gate, lets_nobody_enter_without_pause) {
    constexpr int TRIES = 40, ALLOWED = 10, TOO_OFTEN = 4002;
    OpenKingdom kingdom;
    std::list<Phone> phones;
    for (int i = 0; i < TRIES; ++i) phones.emplace_back(kingdom);
    for (Phone& phone : phones) phone.send(Phone::auth("mallory"));
    kingdom.run([&] {
        return std::ranges::count_if(phones, [](const Phone& phone) {
                   return phone.socket.end_code() == TOO_OFTEN;
               }) == TRIES - ALLOWED;
    });
    EXPECT_TRUE(Phone(kingdom, "anna").call("collect_all", "[]").ok);
}

TEST(Gate, lets_nobody_call_his_allies_without_pause) {
    constexpr Troop FOOT{TroopType::infantry, 1};
    constexpr int TRIES = 200, MOST = 20;
    OpenKingdom kingdom({.pace = 0}, let_players_meet);
    Phone anna(kingdom, "anna"), mallory(kingdom, "mallory");
    for (GameState* const player : kingdom.realm.players()) player->alliance = "lions"_id, player->touch();
    GameState& leader = *kingdom.realm.player("mallory"_id);
    leader.troops = {{FOOT, 1000}};
    kingdom.play(1);
    const Id target =
        (*std::ranges::min_element(kingdom.realm.home.kingdom.objects.of(ObjectKind::gate), {},
                                   [&](const auto* gate) { return gate->at().distance(leader.home_pos()); }))
            ->id;
    int heard = 0;
    const Connection counted =
        kingdom.realm.alerted.connect([&](const Alert& alert) { heard += alert.uid == "anna"_id; });
    const auto rally = [&] {
        const auto answer =
            mallory.ask(request::rally_start, target, leader.heroes.begin()->first, Army{{FOOT, 1}}, 600.0);
        if (answer.ok) mallory.call("recall", "[\"" + std::string(leader.marches.back().id.text()) + "\"]");
        return answer;
    };
    EXPECT_TRUE(rally().ok) << rally().text;
    for (int i = 0; i < TRIES; ++i) rally();
    EXPECT_EQ(rally().err, Reply::TOO_OFTEN);
    EXPECT_EQ(heard, MOST);
    EXPECT_TRUE(mallory.call("recall", R"(["m1"])").ok) << "armies can always come home";
    EXPECT_TRUE(mallory.ask(request::alliance_life).ok) << "and he may ask";
    kingdom.wait(60);
    EXPECT_TRUE(mallory.call("halt", "[\"m1\"]").err != Reply::TOO_OFTEN) << "he may go on later";
}

TEST(Realm, lets_no_crowd_shout_down_a_friend) {
    constexpr int CROWD = 30, WORDS = 10, MOST = 50;
    Stand stand;
    const auto tell = [&](const GameState& speaker, const char* text) {
        const Realm::Deed deed(stand.realm, speaker);
        stand.realm.alert("anna", text);
    };
    std::vector<std::string> heard;
    const Connection listening =
        stand.realm.alerted.connect([&](const Alert& alert) { heard.push_back(alert.text); });
    GameClock clock;
    std::list<GameState> crowd;
    for (int i = 0; i < CROWD; ++i) crowd.emplace_back(clock).uid = Id("loud" + std::to_string(i));
    GameState friendly(clock);
    friendly.uid = "boris";
    for (int i = 0; i < WORDS; ++i)
        for (const GameState& each : crowd) tell(each, "шум");
    EXPECT_LE(heard.size(), std::size_t{MOST});
    tell(friendly, "Помогите!");
    EXPECT_EQ(heard.back(), "Помогите!");
    stand.wait(60);
    tell(crowd.front(), "Извините");
    EXPECT_EQ(heard.back(), "Извините");
}

TEST(Gate, takes_long_messages_only_from_players) {
    const std::string text(100'000, ' ');
    OpenKingdom kingdom;
    Phone stranger(kingdom), anna(kingdom, "anna");
    stranger.socket.send(text);
    kingdom.run([&] { return stranger.socket.state() == WebSocket::State::closed; });
    anna.socket.send(text);
    EXPECT_TRUE(anna.call("collect_all", "[]").ok);
}

TEST(Gate, shows_the_whole_map_again_to_who_has_missed_something) {
    OpenKingdom kingdom;
    Phone anna(kingdom, "anna");
    for (const auto& [count, size] : {std::pair(30, 1 << 20), {2000, 1 << 10}, {2000, 1}})
        for (int i = 0; i < count; ++i)
            kingdom.realm.messaged("anna", std::string(static_cast<std::size_t>(size), 'x'));
    kingdom.realm.home.kingdom.objects.put({.id = "f1", .kind = ObjectKind::flag, .x = 5, .y = 5});
    kingdom.play(1);  // nothing of this reaches her
    std::optional<std::string> text;
    for (int i = 0; i < 100 && !(text && message_kind(*text) == WorldMessage::KIND); ++i) {
        kingdom.play(1);
        while ((text = anna.socket.take()) && message_kind(*text) != WorldMessage::KIND) {
        }
    }
    ASSERT_TRUE(text);
    EXPECT_NE(text->find(R"("id":"f1")"), std::string::npos);
    anna.next<StateMessage>();
}
