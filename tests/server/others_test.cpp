#include <gtest/gtest.h>

#include "base/json_changes.h"
#include "game/actions.h"
#include "game/defence/raids.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "game/march/marches.h"
#include "server/others_news.h"
#include "staging/land.h"
#include "staging/town.h"
#include "tests/base/own_time.h"
#include "tests/kingdom/tables.h"
#include "tests/server/phone.h"
#include "wire/memory_line.h"

namespace {

template <class T>
T read(const Written<T>& written) {
    T value;
    if (!written.empty())
        if (const auto fault = written.read(value)) ADD_FAILURE() << fault->text();
    return value;
}

/// What a client knows of others, and of their deeds.
struct Watcher : Phone {
    OrderedMap<std::string, std::string> cities;
    OrderedMap<std::string, std::string> marches;
    OrderedMap<std::string, FightView> fights;
    AllianceView alliance;
    std::size_t told_members = 0;  ///< by the last message that had any news of it

    Watcher(OpenKingdom& kingdom, const std::string& uid, bool takes_parts) : Phone(kingdom) {
        send(auth(uid, {.others_parts = takes_parts, .takes_changes = takes_parts}));
        look();
    }

    /// Takes in all that has been told by now.
    void look() {
        send(PingMessage{1});
        next<PongMessage>([this](const std::string& kind, const std::string& text) {
            OthersMessage others;
            if (kind == OthersMessage::KIND && !json::parse(text, others, {.form = Form::wire})) take(others);
            WorldMessage world;
            if (kind == WorldMessage::KIND && !json::parse(text, world, {.form = Form::wire}))
                cities.clear(), take(read(world.objects));
            ObjectsMessage objects;
            if (kind == ObjectsMessage::KIND && !json::parse(text, objects, {.form = Form::wire})) {
                take(read(objects.updated));
                take<MapObject>(objects.changed, cities);
            }
        });
    }

    void take(const std::vector<MapObject>& objects) {
        for (const MapObject& object : objects)
            if (object.kind == ObjectKind::player || object.kind == ObjectKind::gate)
                cities[std::string(object.id.text())] = json::text(object, Form::wire);
    }
    template <class T>
    static void take(const RecordChanges& changes, OrderedMap<std::string, std::string>& known) {
        for (const auto& [key, news] : read(changes)) {
            ASSERT_TRUE(known.contains(key)) << key;
            T record;
            ASSERT_FALSE(json::parse(known[key], record, {.form = Form::wire}));
            ASSERT_TRUE(json::change(record, news.text));
            known[key] = json::text(record, Form::wire);
        }
    }

    void take(const OthersMessage& message) {
        if (!message.is_part) marches.clear(), fights.clear();
        for (const std::string& gone : message.gone_marches) marches.erase(gone);
        for (const std::string& gone : message.gone_fights) fights.erase(gone);
        for (const OtherMarch& march : read(message.marches))
            marches[march_key(march)] = json::text(march, Form::wire);
        take<OtherMarch>(message.changed_marches, marches);
        for (const FightView& fight : read(message.fights)) fights[fight_key(fight)] = fight;
        for (const FightNews& news : read(message.fight_news)) {
            ASSERT_TRUE(fights.contains(news.fight));
            FightView& fight = fights[news.fight];
            fight.frames.insert(fight.frames.end(), news.frames.begin(), news.frames.end());
            fight.events.insert(fight.events.end(), news.events.begin(), news.events.end());
            if (news.over) fight.live = false;
        }
        if (message.alliance) {
            told_members = read(*message.alliance).members.size();
            alliance.follow(read(*message.alliance));
        }
    }
};

/// Sends one army more against the nearest camp.
void attack(GameState& player) {
    staging::grow(player);
    const MapObject* const camp = staging::nearest(player, ObjectKind::camp);
    ASSERT_TRUE(camp);
    const auto hero = player.heroes.begin() + static_cast<std::ptrdiff_t>(player.marches.size());
    const ActionResult sent = action::send_march(player, camp->id, Army{{{TroopType::infantry, 1}, 100}},
                                                 hero->first, MarchKind::attack);
    ASSERT_TRUE(sent) << sent.text;
}

}  // namespace

TEST(Others, are_seen_alike_in_parts_and_as_a_whole) {
    OpenKingdom kingdom({.entrance = {.is_patient = true}});
    Watcher anna(kingdom, "anna", false), vera(kingdom, "vera", true), gleb(kingdom, "gleb", true);
    Watcher(kingdom, "boris", false);  // he has his city already when he comes to compare
    attack(*kingdom.realm.player("anna"));
    std::size_t longest = 0, most_marches = 0, most_squads = 0;
    MapObjects& objects = kingdom.realm.home.kingdom.objects;
    const Id gate = objects.of(ObjectKind::gate).front()->id;
    for (int i = 0; i < 100; ++i) {
        for (int second = 0; second < 2; ++second) {  // the map always has news, too
            objects.change(gate, [&](MapObject& object) { object.since = 2 * i + second; });
            kingdom.play(1);
        }
        if (i == 1) attack(*kingdom.realm.player("anna"));  // it joins the fight of the first one
        if (i == 3) attack(*kingdom.realm.player("gleb"));
        for (const char* const uid : {"anna", "gleb"})
            for (const Id march : rules::march_ids(*kingdom.realm.player(uid)))
                if (i == 50) action::recall(*kingdom.realm.player(uid), march);
        vera.look();
        anna.look();
        if (i % 7 == 0) gleb.look();  // rarely
        Watcher whole(kingdom, "boris", false);
        ASSERT_EQ(json::text(vera.marches), json::text(whole.marches)) << i;
        for (const auto& [id, city] : whole.cities) ASSERT_EQ(vera.cities[id], city) << i;
        ASSERT_EQ(json::text(vera.fights), json::text(whole.fights)) << i;
        for (const auto& [key, fight] : vera.fights) {
            longest = std::max(longest, fight.frames.size());
            most_squads = std::max(most_squads, fight.marches.size());
        }
        most_marches = std::max(most_marches, vera.marches.size());
        EXPECT_FALSE(std::ranges::any_of(anna.marches,
                                         [](const auto& each) { return each.first.starts_with("anna"); }));
    }
    EXPECT_EQ(most_marches, 3u);
    EXPECT_EQ(most_squads, 2u);
    EXPECT_GT(longest, 3u);
    EXPECT_TRUE(vera.marches.empty());
    kingdom.play(60);
    vera.look();
    EXPECT_TRUE(vera.fights.empty());
}

TEST(Others, are_allies_when_they_have_the_same_alliance) {
    OpenKingdom kingdom;
    Watcher anna(kingdom, "anna", true), boris(kingdom, "boris", true);
    EXPECT_TRUE(anna.alliance.id.empty());
    for (const char* const uid : {"anna", "boris"}) {
        GameState& player = *kingdom.realm.player(uid);
        player.alliance = "al1";
        player.alliance_tag = "АЛ";
        player.commit();
    }
    kingdom.play(2);
    anna.look();
    ASSERT_EQ(anna.alliance.members.size(), 2u);
    EXPECT_EQ(anna.alliance.tag, "АЛ");
    EXPECT_TRUE(anna.alliance.members[1].online);
    boris.socket.close();
    kingdom.run([&] { return !kingdom.gate.is_online("boris"); });
    kingdom.play(2);
    anna.look();
    EXPECT_FALSE(anna.alliance.members[1].online);
}

TEST(Others, hear_of_allies_only_what_has_changed) {
    OpenKingdom kingdom;
    Realm& realm = kingdom.realm;
    Watcher anna(kingdom, "anna", true), boris(kingdom, "boris", false);
    for (const char* const uid : {"vera", "gleb", "egor"}) Phone(kingdom, uid);
    const auto join = [&](const char* uid, const char* alliance) {
        GameState& player = *realm.player(uid);
        player.alliance = alliance;
        player.commit();
    };
    struct Step {
        const char* name;
        std::function<void()> happens;
        std::size_t told;  ///< members of whom she hears
    };
    const Step steps[] = {
        {"a new alliance",
         [&] {
             for (const char* const uid : {"anna", "boris", "vera"}) join(uid, "al1");
         },
         3},
        {"one has grown", [&] { realm.player("vera")->buildings["town_hall"] = 7; }, 1},
        {"only its log", [&] { realm.log_news("al1", "Взят проход"); }, 0},
        {"somebody joins", [&] { join("gleb", "al1"); }, 4},
        {"somebody leaves", [&] { join("vera", ""); }, 3},
        {"another alliance of as many",
         [&] {
             join("egor", "al2");
             for (const char* const uid : {"anna", "boris"}) join(uid, "al2");
         },
         3},
        {"two have grown",
         [&] {
             for (const char* const uid : {"boris", "egor"}) realm.player(uid)->buildings["town_hall"] = 9;
         },
         2},
    };
    for (const auto& [name, happens, told] : steps) {
        happens();
        kingdom.play(2);
        anna.look();
        boris.look();
        EXPECT_EQ(anna.told_members, told) << name;
        EXPECT_EQ(boris.told_members, boris.alliance.members.size()) << name;
        EXPECT_EQ(json::text(anna.alliance), json::text(boris.alliance)) << name;
    }
}

TEST(Others, see_each_fight_end_when_two_beat_one_camp_in_the_same_second) {
    OpenKingdom kingdom({.entrance = {.is_patient = true}});
    Watcher clara(kingdom, "clara", true);
    const Phone anna(kingdom, "anna"), boris(kingdom, "boris");
    GameState& first = *kingdom.realm.player("anna");
    const Id camp = staging::nearest(first, ObjectKind::camp)->id;
    std::vector<GameState*> attackers{&first, kingdom.realm.player("boris")};
    for (GameState* const player : attackers) {
        staging::grow(*player);
        const ActionResult sent = action::send_march(*player, camp, Army{{{TroopType::infantry, 1}, 500}},
                                                     player->heroes.begin()->first, MarchKind::attack);
        ASSERT_TRUE(sent) << sent.text;
        player->marches[0].arrive = kingdom.realm.now() + 2;
        player->touch();
    }
    kingdom.play(4);
    clara.look();
    ASSERT_EQ(clara.fights.size(), 2u);
    const auto fights = [](const GameState* player) { return player->marches[0].phase == MarchPhase::fight; };
    ASSERT_TRUE(std::ranges::all_of(attackers, fights));
    while (std::ranges::any_of(attackers, fights)) kingdom.play(1);
    ASSERT_EQ(first.reports[0].time, attackers[1]->reports[0].time);
    kingdom.play(2);
    clara.look();
    EXPECT_EQ(clara.fights.size(), 2u);
    for (const auto& [key, fight] : clara.fights) EXPECT_FALSE(fight.live) << key;
}

/// So many can be there that others' deeds are looked at some frames before they are told.
TEST(Others, are_told_once_to_who_enters_before_all_hear_of_them) {
    const OwnTime time{100};
    Stand kingdom;
    GameState& anna = kingdom.join("anna");
    GameState& boris = kingdom.join("boris");
    Wire wire;
    Clients clients;
    const MemoryLine line(wire, {.accept =
                                     [&](WebSocket socket) {
                                         clients.all.emplace_back(1, std::move(socket), clocks::steady());
                                     },
                                 .delay = [] { return 1.0; },
                                 .heard = {}});
    WebSocket phone(wire, "ws://nowhere/");
    const auto pass = [&] {
        time.pass(1);
        wire.poll();
    };
    pass(), pass();
    Client& client = clients.all.front();
    client.takes_parts = client.takes_changes = true;
    clients.enter(client, anna);

    attack(boris);
    boris.marches[0].arrive = kingdom.realm.now() + 1;
    boris.touch();
    OthersNews others(kingdom.realm, clients);
    std::size_t frames = 0, seen = 0;
    for (int i = 0; i < 3; ++i) {
        kingdom.wait(2);
        others.note("boris");
        others.follow();
        if (i == 1) others.greet(client);
        for (int part = 0; part < OthersNews::PARTS; ++part) others.tell();
        pass();
        while (const auto text = phone.take()) {
            OthersMessage message;
            ASSERT_FALSE(json::parse(*text, message, {.form = Form::wire}));
            for (const FightView& fight : read(message.fights)) frames = fight.frames.size();
            for (const FightNews& news : read(message.fight_news)) frames += news.frames.size();
        }
        ASSERT_TRUE(boris.marches[0].fight);
        seen = boris.marches[0].fight->state.frames.size();
        EXPECT_EQ(frames, seen);
    }
    EXPECT_GT(seen, 3u);
}

TEST(Others, see_each_of_two_raids_that_their_players_number_alike) {
    OpenKingdom kingdom;
    Watcher clara(kingdom, "clara", true);
    const Phone anna(kingdom, "anna"), boris(kingdom, "boris");
    for (const char* const uid : {"anna", "boris"}) {
        GameState& player = *kingdom.realm.player(uid);
        player.next_id = 7;
        rules::launch_ai_attack(player, "raider", player.now(), "Набег");
    }
    kingdom.play(4);
    clara.look();
    EXPECT_EQ(clara.marches.size(), 2u);
}
