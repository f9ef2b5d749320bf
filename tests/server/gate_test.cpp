/*
 * Speaks to the gate through phones, message by message, and checks what clients are told when
 * they enter, call, request, are refused or are replaced by another device. next<T>() passes over
 * other messages until one of type T comes, and seen keeps the kinds that went by. So many tests
 * send a ping and wait for its pong: whatever was sent before it has been read by then.
 */
#include <gtest/gtest.h>

#include "base/format.h"
#include "game/march/battle_report.h"
#include "game/march/fight.h"
#include "server/season/live_view.h"
#include "server/services/meetings.h"
#include "staging/land.h"
#include "tests/kingdom/tables.h"
#include "tests/server/phone.h"

namespace {

// Unpacks a value that travels inside a message. A fault fails the test but does not stop it, so
// the caller goes on with whatever was filled in.
template <class T>
T read(const Written<T>& written) {
    T value;
    if (const auto fault = written.read(value)) ADD_FAILURE() << fault->text();
    return value;
}

}  // namespace

TEST(Gate, shows_a_newcomer_his_kingdom_and_lets_him_build) {
    OpenKingdom kingdom;
    Phone phone(kingdom);
    AuthMessage auth = Phone::auth("anna");
    // Without a race the gate asks for one, and the same phone may then send its auth again.
    auth.race = "";
    phone.send(auth);
    phone.next<NeedRaceMessage>();
    auth.race = "elves";
    // The blanks around the name must be gone when it shows on the city.
    auth.name = " Анна ";
    phone.send(auth);

    const auto world = phone.next<WorldMessage>();
    EXPECT_EQ(world.seed, 4217);
    const std::vector<MapObject> objects = read(world.objects);
    const auto city = std::ranges::find(objects, ObjectKind::player, &MapObject::kind);
    ASSERT_NE(city, objects.end());
    EXPECT_EQ(city->name, "Анна");
    const GameState& anna = *kingdom.realm.player("anna");
    // Only camps are held to the fog here: each one sent must lie on open ground. Objects of other
    // kinds pass unchecked.
    EXPECT_TRUE(std::ranges::all_of(objects, [&](const MapObject& object) {
        return object.kind != ObjectKind::camp || anna.fog.is_open(anna.fog.place_of(object.at()));
    }));

    // No call has been made yet, so the state carries 0. After the first call below it carries 1,
    // which tells the client what the state already includes.
    EXPECT_EQ(phone.next<StateMessage>().seq, 0);
    phone.next<OthersMessage>();
    Phone late(kingdom);
    late.send(Phone::auth("boris"));
    EXPECT_EQ(
        std::ranges::count(read(late.next<WorldMessage>().objects), ObjectKind::player, &MapObject::kind), 2)
        << "his own city is there, too";
    // The whole greeting in its order, including the kinds that were only passed over above.
    EXPECT_EQ(phone.seen,
              (std::vector<std::string>{"need_race", "world", "fog", "state", "reports_head", "others"}));

    EXPECT_TRUE(phone.call("start_upgrade", R"(["town_hall"])").ok);
    const auto after = phone.next<StateMessage>();
    EXPECT_EQ(after.seq, 1);
    EXPECT_EQ(read(after.state).build_queue.at(0).key, BuildingId("town_hall"));
}

TEST(Gate, tells_who_cannot_enter_why) {
    OpenKingdom kingdom;
    // The "old build" case sends 72, just one below this.
    kingdom.realm.record.min_client = 73;
    struct Case {
        const char* what;
        std::function<void(AuthMessage&)> change;
        std::string answer;
    };
    const std::int64_t now = OpenKingdom::START;
    const std::string refused = R"({"t":"error","text":"Вход не принят — войдите заново"})";
    // Each case spoils one thing in an auth that is otherwise good, so the answer can have no
    // other cause. The three bad tokens get the same text.
    const Case cases[] = {
        {"nonsense", [](AuthMessage& auth) { auth.token = "a.b"; }, refused},
        {"another key",
         [](AuthMessage& auth) {
             // Well formed and far from running out, so only the key can be what is refused.
             auth.token = session_token::sign({.uid = "anna", .exp = 1LL << 40}, "b key");
         },
         refused},
        {"too late", [=](AuthMessage& auth) { auth.token = OpenKingdom::token("anna", now, now - 1); },
         refused},
        {"an old build", [](AuthMessage& auth) { auth.build = 72; },
         R"({"t":"old_client","url":"","min":73,"ver":72})"},
        {"no people", [](AuthMessage& auth) { auth.race = "dragons"; }, R"({"t":"need_race"})"},
    };
    // One phone serves all cases: a refusal must leave the connection open, or the good auth at
    // the end could not get in.
    Phone phone(kingdom);
    for (const auto& [what, change, answer] : cases) {
        AuthMessage auth = Phone::auth("anna");
        change(auth);
        phone.send(auth);
        EXPECT_EQ(phone.next_text(), answer) << what;
    }
    phone.send(Phone::auth("anna"));  // and then he can
    phone.next<WorldMessage>();
}

TEST(Gate, tells_older_versions_of_the_newest) {
    OpenKingdom kingdom;
    // Parts are compared as whole numbers: 1.4 is older than 1.35 because 4 < 35, though as a
    // decimal it would be greater. 1.36-beta counts as old in spite of its 36.
    for (const auto& [version, is_old] :
         {std::pair("1.34.9", true), {"1.4", true}, {"1.36-beta", true}, {"1.35", false}, {"2", false}}) {
        Phone phone(kingdom, "anna", {.version = version});
        phone.send(PingMessage{1});
        phone.next<PongMessage>();
        // The flag counts as 0 or 1, so an old version gets exactly one toast and a new one none.
        EXPECT_EQ(std::ranges::count(phone.seen, ToastMessage::KIND), is_old) << version;
    }
}

TEST(Gate, keeps_one_client_for_each_player) {
    OpenKingdom kingdom;
    // They enter in the order written: the second anna pushes out the first.
    Phone old(kingdom, "anna"), other(kingdom, "boris"), newer(kingdom, "anna");
    EXPECT_EQ(old.next<KickedMessage>().why, "other_device");
    // Sent after the kick, so it must change nothing: the build queue is still empty below.
    old.send(CallMessage{1, "start_upgrade", json::Raw{R"(["town_hall"])"}});
    kingdom.run([&] { return old.socket.state() == WebSocket::State::closed; });
    EXPECT_EQ(old.socket.end_code(), 4001);
    EXPECT_EQ(old.socket.end_reason(), "другое устройство");
    EXPECT_TRUE(kingdom.realm.player("anna")->build_queue.empty());

    Phone third(kingdom);
    // This token is signed at START + 10, the very moment of the cut below. So third stays and
    // gets his pong, while late comes with an earlier token and has to sign in again.
    third.send(Phone::auth("anna", {.token = OpenKingdom::token("anna", OpenKingdom::START + 10)}));
    third.next<OthersMessage>();
    third.send(SessionCutMessage{OpenKingdom::token("anna", OpenKingdom::START + 10)});
    third.send(PingMessage{5});
    EXPECT_EQ(third.next<PongMessage>().count, 5);
    Phone late(kingdom);
    late.send(Phone::auth("anna"));  // signed in before the password changed
    EXPECT_EQ(late.next<ErrorMessage>().code, "relogin");
    // What happened to anna's sessions must not touch boris.
    EXPECT_TRUE(other.call("collect_all", "[]").ok);
}

TEST(Gate, refuses_what_players_must_not_do) {
    OpenKingdom kingdom;
    struct Case {
        const char *method, *arguments, *err, *text;
    };
    // The order counts, as one phone makes all these calls: the second set_avatar and the second
    // extinguish come too soon after the first and are refused for that, even though the first did
    // not succeed either.
    const Case cases[] = {
        {"new_game", R"(["elves"])", "нельзя", ""},
        {"start_upgrade", "[]", "нельзя", ""},
        {"start_upgrade", R"(["farm","farm"])", "нельзя", ""},
        {"send_march", R"(["no such target",{},"","attack"])", "нельзя", ""},
        {"send_march", R"(["",{},"","attack"])", "", "Выберите войска"},
        {"set_avatar", R"(["",""])", "", ""},
        {"set_avatar", R"(["",""])", "часто", "Слишком часто — подождите немного"},
        {"extinguish", "[]", "", "Город не горит"},
        {"extinguish", "[]", "часто", "нельзя"},
    };
    Phone stranger(kingdom);
    EXPECT_EQ(stranger.call("collect_all", "[]").err, "нет входа");
    EXPECT_EQ(stranger.ask(request::help_all).text, "Сначала выберите народ");
    Phone anna(kingdom, "anna");
    for (const auto& [method, arguments, err, text] : cases) {
        const AckMessage ack = anna.call(method, arguments);
        EXPECT_FALSE(ack.ok) << method;
        EXPECT_EQ(ack.err, err) << method << arguments;
        EXPECT_EQ(ack.text, text) << method << arguments;
        EXPECT_EQ(ack.seq, anna.seq);
        // The client has tried it already, and needs to know how things really are.
        EXPECT_EQ(anna.next<StateMessage>().seq, anna.seq);
    }
    // Each call has one answer, even when its number is none.
    for (const char* const seq : {"-1", "1.5", "\"x\"", "1e300"}) {
        // Sent as raw text, so that the number reaches the gate just as it is spelled. Each of the
        // four comes back as 0.
        anna.socket.send(text::filled(R"({"t":"call","seq":%s,"m":"collect_all","a":[]})", seq));
        const auto ack = anna.next<AckMessage>();
        EXPECT_FALSE(ack.ok);
        EXPECT_EQ(ack.seq, 0);
    }
}

TEST(Gate, answers_requests_that_somebody_offers) {
    OpenKingdom kingdom;
    Phone anna(kingdom, "anna", {.name = "Анна"}), boris(kingdom, "boris", {.name = "Борис"});
    EXPECT_EQ(anna.ask(request::profile, Id("boris")).profile.value().name, "Борис");
    anna.send(RequestMessage{{++anna.seq, "profile", json::Raw{R"(["a word of nobody's"])"}}});
    EXPECT_EQ(anna.next<RequestAckMessage>().result.text, R"({"ok":false,"text":"Правитель не найден"})");
    // The third request for a profile is one too many, though the second found nobody. The report
    // just after it is still answered, so the limit belongs to the kind of request.
    EXPECT_EQ(anna.ask(request::profile, Id()).err, "часто");
    EXPECT_EQ(anna.ask(request::report, Id("r1")).text, "Отчёт уже удалён");
    EXPECT_EQ(anna.ask(request::rank, Id("power"), 0).err, "нельзя");

    // Looks like the name of boris but is spelled partly with other letters, and must still count
    // as taken.
    EXPECT_EQ(anna.ask(request::rename, std::string("Бopиc")).text, "Имя занято");  // Latin letters
    EXPECT_EQ(anna.next<ToastMessage>().text, "Имя занято");
    EXPECT_EQ(boris.ask(request::rename, std::string("Борис Второй")).text, "Имя изменено");
    EXPECT_EQ(read(boris.next<StateMessage>().state).pname, "Борис Второй");
}

/// Whoever adds a request finds its name here until a service offers an answer: see `Answers`.
TEST(Gate, has_an_answer_to_each_request) {
    // Notes which requests have no answer at the moment when it is asked for its own. It offers
    // none, and it is added after the other services so that theirs can come first.
    struct Asking : Service {
        std::vector<std::string_view>& missing;
        explicit Asking(Realm&, std::vector<std::string_view>& list) : missing(list) {}
        void offer(Answers& answers) override { missing = answers.missing(); }
    };
    std::vector<std::string_view> missing;
    Stand stand;
    let_players_meet(stand.realm);
    stand.realm.add_service<Asking>(missing);
    Wire wire;
    Gate gate(wire, {.port = 0, .status_port = 0});
    gate.open(stand.realm);
    EXPECT_EQ(missing, std::vector<std::string_view>{"rank"}) << "the kingdom keeps no rankings";
}

/// What a client shows, put together from all that it is told, is what another one gets that enters now.
TEST(Gate, keeps_maps_as_they_are) {
    using Shown = OrderedMap<Id, std::string>;
    OpenKingdom kingdom;
    const auto enter = [](Phone& phone) {
        Shown shown;
        phone.send(Phone::auth("anna"));
        for (const MapObject& object : read(phone.next<WorldMessage>().objects))
            shown[object.id] = json::text(object);
        return shown;
    };
    Phone phone(kingdom);
    Shown shown = enter(phone);

    GameState& anna = *kingdom.realm.player("anna");
    MapObjects& objects = kingdom.realm.home.kingdom.objects;
    const Vec2 middle = kingdom.realm.home.kingdom.center();
    objects.remove(staging::nearest(anna, ObjectKind::node)->id);
    objects.change(staging::nearest(anna, ObjectKind::camp)->id, [](MapObject& object) { object.level = 3; });
    // Put down a second before the fog is opened around it: if it was hidden until then, the
    // client has to be told when the fog opens, not only when objects change.
    objects.put({.id = "k900001", .x = middle.x, .y = middle.y});
    kingdom.play(1);
    anna.fog.reveal(middle, 30);
    ++anna.fog_v;
    objects.put({.id = "k900002", .x = middle.x + 1, .y = middle.y});
    kingdom.play(2);
    phone.send(PingMessage{1});
    phone.next<PongMessage>([&](const std::string& kind, const std::string& text) {
        ObjectsMessage message;
        // Reads the object messages that pass before the pong and applies them as a client would:
        // updated ones replace what is shown, removed ones are erased.
        if (kind != ObjectsMessage::KIND || json::parse(text, message, {.form = Form::wire})) return;
        for (const MapObject& object : read(message.updated)) shown[object.id] = json::text(object);
        for (const Id gone : message.removed) shown.erase(gone);
    });

    // This enters as anna too and takes the first phone's place, so the first must have read
    // everything before.
    Phone again(kingdom);
    const Shown now = enter(again);
    // Without this both maps could agree simply because neither has the new objects.
    EXPECT_TRUE(now.contains("k900001") && now.contains("k900002"));
    // Equal sizes catch what the first client should have erased, the loop below what is missing
    // or out of date.
    EXPECT_EQ(shown.size(), now.size());
    for (const auto& [id, text] : now) EXPECT_EQ(shown.get(id), text);
}

TEST(Gate, tells_of_the_season_at_once_and_then_every_five_seconds) {
    OpenKingdom kingdom({}, let_players_meet);
    Phone phone(kingdom, "anna");
    const auto view = phone.next<LiveView>();
    EXPECT_EQ(view.event->name, "Нашествие нежити");
    EXPECT_EQ(view.season->levels.size(), 30U);
    phone.seen.clear();
    // Ten seconds make two views at one every five. The refused call below is there for its
    // answer, which comes after them.
    kingdom.play(10);
    EXPECT_FALSE(phone.call("season_claim", "[1]").ok);
    EXPECT_EQ(std::ranges::count(phone.seen, LiveView::KIND), 2);
    phone.seen.clear();
    kingdom.play(1);
    phone.send(PingMessage{1});
    phone.next<PongMessage>();
    EXPECT_EQ(std::ranges::count(phone.seen, LiveView::KIND), 1) << "this second is the first client's";

    // Written by hand to compare the answer with the view's text, letter for letter.
    phone.send(RequestMessage{{++phone.seq, "live", json::Raw{R"(["view"])"}}});
    EXPECT_EQ(phone.next<RequestAckMessage>().result.text,
              message_text(live_view(kingdom.realm, *kingdom.realm.player("anna"))));
    phone.send(RequestMessage{{++phone.seq, "live", json::Raw{"[]"}}});
    EXPECT_EQ(phone.next<RequestAckMessage>().result.text, R"({"ok":false,"text":"Нельзя"})");
}
