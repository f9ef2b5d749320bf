#include <thread>

#include "base/format.h"
#include "base/log.h"
#include "base/text.h"
#include "game/defence/raids.h"
#include "game/march/reports.h"
#include "net/kingdom_time.h"
#include "net/patience.h"
#include "server/fight_views.h"
#include "staging/land.h"
#include "tests/base/temporary_folder.h"
#include "tests/session/strait.h"
#include "tests/wire/running.h"
#include "wire/session_token.h"

namespace {

TEST(Trouble, is_told_in_clean_words) {
    const std::pair<const char*, const char*> CASES[] = {
        {"Error: bad tag at line 7", "Bad tag"},
        {"  Error: альянс полон ", "Альянс полон"},
        {"at last", "At last"},
        {"Error: ", "Ошибка сервера"},
        {"", "Ошибка сервера"},
    };
    for (const auto& [said, clean] : CASES) EXPECT_EQ(backend_client::clean_error(said), clean) << said;
}

TEST(KingdomTime, goes_on_steadily_whenever_its_seconds_come) {
    KingdomTime time;
    const struct {
        std::int64_t now;
        double at, reads;
    } CASES[] = {{100, 0, 100.0}, {101, 0.2, 101.0}, {101, 1.0, 101.8}, {102, 1.15, 102.0}};
    for (const auto& [now, at, reads] : CASES) {
        time.hear(now, at);
        EXPECT_NEAR(time.at(at), reads, 1e-9) << "at " << at;
    }
    time.forget();
    time.hear(50, 2);
    EXPECT_EQ(time.at(2), 50) << "another kingdom is earlier";
}

TEST(Patience, grows_with_what_may_be_under_way) {
    const auto world = [](MapName map, int size, bool brings_forest) {
        WorldMessage message;
        message.map = map;
        message.size = size;
        if (brings_forest) message.forest_data.emplace();
        return message;
    };
    const WorldMessage home = world(MapName::home, 1200, false),
                       with_forest = world(MapName::home, 1200, true),
                       small = world(MapName::home, 240, false), war = world(MapName::war, 240, false);
    const struct {
        const char* name;
        bool has_forest;
        std::vector<std::pair<const WorldMessage*, std::size_t>> worlds;
        double seconds;
    } CASES[] = {
        {"a large world", true, {{&home, 700'000}}, 35},
        {"a small world", true, {{&home, 299'999}}, 15},
        {"the war first, the forest to come", false, {{&war, 9'000}}, 52.4288},
        {"the war after the forest has come", false, {{&with_forest, 900'000}, {&war, 9'000}}, 15},
        {"the war with the forest known", true, {{&war, 9'000}}, 15},
        {"the war of a kingdom without a forest", false, {{&small, 9'000}, {&war, 9'000}}, 15},
    };
    for (const auto& [name, has_forest, worlds, seconds] : CASES) {
        Patience patience(15, 20'000);
        patience.begin(has_forest);
        for (const auto& [message, bytes] : worlds) patience.take(*message, bytes);
        EXPECT_DOUBLE_EQ(patience.seconds(), seconds) << name;
    }
}

TEST(Trouble, is_told_when_the_forest_is_another_than_the_kingdoms) {
    const Kingdom there(7, 1200, 2);
    WorldMessage world;
    world.seed = 7, world.map_v = 2, world.size = 1200;
    std::string log;
    logs::set_sink([&log](logs::Level, std::string_view line) { log += line; });
    for (const bool is_damaged : {false, true}) {
        GameClock clock;
        GameState game(clock);
        Mirror mirror;
        mirror.attach(game, clock);
        FieldMaskPack pack = there.forest()->pack();
        if (is_damaged) pack.digest = "0123456789ab";
        world.forest = pack.digest;
        world.forest_data = Written<FieldMaskPack>(pack);
        ASSERT_TRUE(mirror.take(world));
        EXPECT_EQ(mirror.forest().empty(), is_damaged) << "it asks for another copy next time";
        const auto told = log.find("маска сервера 0123456789ab, телефона " + there.forest()->digest);
        EXPECT_EQ(told != log.npos, is_damaged) << log;
    }
    logs::set_sink({});
}

TEST(Trouble, leaves_a_login_to_whoever_registered_it_without_hearing_so) {
    Shore shore;
    Shore::Device anna(shore, "anna"), boris(shore, "boris");
    const auto sign_up = [&](Shore::Device& device) {
        return shore.run({&device}, device.session.sign_up("anna", "password"));
    };
    const Trouble lost{.operation = "/authenticate/email", .kind = Trouble::Kind::breaks};
    shore.make_trouble(lost);
    EXPECT_TRUE(sign_up(anna).no_connection);

    // It is known to be taken, but the sign-in that follows is lost as well.
    Trouble later = lost;
    later.skip = 1;
    shore.make_trouble(later);
    EXPECT_TRUE(sign_up(anna).no_connection);

    const auto answer = sign_up(anna);
    EXPECT_TRUE(answer.ok) << answer.error;
    EXPECT_EQ(sign_up(boris).error, "Логин занят — придумайте другой");
}

TEST(Trouble, with_a_new_password_still_shuts_out_who_has_the_old_one) {
    Shore shore;
    Shore::Device phone(shore, "phone"), tablet(shore, "tablet");
    shore.arrive(tablet, "anna");
    ASSERT_TRUE(shore.run({&phone}, phone.session.sign_in("anna", "password")).ok);
    phone.session.enter();
    shore.run({&phone, &tablet},
              [&] { return phone.entered && tablet.session.state() == Net::State::kicked; });

    shore.make_trouble({.operation = "/authenticate/email"});
    const auto changed = shore.run({&phone}, phone.session.change_password("password", "a new password"));
    EXPECT_TRUE(changed.ok) << changed.error;
    shore.await_cut(phone);
    tablet.session.stay_here();
    shore.run({&phone, &tablet}, [&] { return !tablet.session.has_session(); });
    EXPECT_EQ(phone.session.state(), Net::State::open);
    EXPECT_TRUE(phone.session.has_session());
}

TEST(Trouble, of_a_window_that_closes_early_stops_nothing_that_it_began) {
    Shore shore({.token_lasts = 600});  // so that each request renews the session first
    Shore::Device phone(shore, "phone"), tablet(shore, "tablet");
    shore.arrive(phone, "anna");
    static_cast<void>(phone.session.alliance_list());
    EXPECT_TRUE(shore.run({&phone}, phone.session.alliance_list()));

    // Another device has the old password.
    ASSERT_TRUE(shore.run({&tablet}, tablet.session.sign_in("anna", "password")).ok);
    static_cast<void>(phone.session.change_password("password", "a new password"));
    shore.await_cut(phone);
    EXPECT_EQ(shore.run({&tablet}, tablet.session.change_password("password", "a third password")).error,
              "Сессия закончилась — войдите снова");
}

TEST(Trouble, with_the_answer_to_a_new_password_is_cleared_up_later) {
    Shore shore;
    Shore::Device phone(shore, "phone");
    shore.arrive(phone, "anna");
    const auto change = [&](const std::string& from, const std::string& to) {
        return shore.run({&phone}, phone.session.change_password(from, to));
    };
    EXPECT_EQ(change("a wrong one", "a new password").error, "Неверный текущий пароль");
    const Trouble lost{.operation = "/acc_password", .kind = Trouble::Kind::breaks};
    shore.make_trouble(lost);
    EXPECT_TRUE(change("password", "a new password").no_connection);
    EXPECT_TRUE(change("password", "a new password").ok) << "it had changed already";

    shore.make_trouble(lost);
    EXPECT_TRUE(change("a new password", "the newest one").no_connection);
    phone.toasts.clear();
    shore.run({&phone}, [&] { return !phone.toasts.empty(); });
    EXPECT_EQ(phone.toasts.back(), "Пароль всё же изменён. На других устройствах нужно войти заново");
}

TEST(Trouble, with_pages_of_a_foreign_network_is_no_answer) {
    Wire wire;
    HttpAnswer says;
    const Server network(wire, {}, [&](const HttpRequest&) -> Task<HttpAnswer> { co_return says; });
    const TemporaryFolder folder;
    const std::string file = folder.path + "/kingdom.cfg";
    Account account(wire, {.server_key = "a key", .backend_port = network.port()}, file);
    const HttpAnswer PAGES[] = {{.body = "<html>Примите условия</html>"},
                                {.status = 404, .body = "<html>Нет такой страницы</html>"},
                                {.status = 302, .body = ""},
                                {.body = "{}"},
                                {.body = ""}};
    for (const HttpAnswer& page : PAGES) {
        says = page;
        EXPECT_EQ(run(wire, account.sign_in("anna", "password")).error, "Нет связи с сервером") << page.body;
    }

    // Nor does such a page end a session that has to be renewed.
    const std::string old = session_token::sign({.sid = "s", .uid = "u", .usn = "anna"}, "key");
    says = {.body = R"({"token":")" + old + R"(","refresh_token":"r"})"};
    ASSERT_TRUE(run(wire, account.sign_in("anna", "password")).ok);
    for (const HttpAnswer& page : PAGES) {
        says = page;
        EXPECT_EQ(run(wire, account.renew()), Account::Session::unreachable) << page.body;
        EXPECT_TRUE(account.has_session());
    }
}

TEST(Trouble, is_told_when_the_kingdom_silently_refuses_what_the_player_saw_begin) {
    Shore shore;
    Shore::Device anna(shore, "anna");
    shore.arrive(anna, "anna");
    shore.kingdom.realm.player(anna.game.uid)->resources = {};
    ASSERT_TRUE(action::start_train(anna.game, TroopType::infantry, 1, 5));
    ASSERT_FALSE(anna.game.train_queue.empty());
    shore.run({&anna}, [&] { return !anna.toasts.empty(); });
    EXPECT_EQ(anna.toasts.back(), "Королевство не разрешило это — действие отменено");
    shore.run({&anna}, [&] { return anna.game.train_queue.empty(); });

    // What was refused here as well needs no words.
    anna.toasts.clear();
    EXPECT_FALSE(action::start_train(anna.game, TroopType::infantry, 5, 5));
    static_cast<void>(shore.run({&anna}, anna.session.ask(request::report_heads)));
    EXPECT_TRUE(anna.toasts.empty());
}

TEST(Trouble, of_slow_answers_never_takes_back_what_the_player_has_done) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");

    strait.is_calm = false;
    ASSERT_TRUE(action::start_upgrade(anna.game, "town_hall"));
    const GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    strait.run(anna, [&] { return !city.build_queue.empty(); });
    int accepted = 0;
    const auto trains = action::start_train(anna.game, TroopType::infantry, 1, 5);
    ASSERT_TRUE(trains) << trains.text;
    trains.after_ok([&](const ActionResult&) { ++accepted; });
    strait.run(anna, [&] { return !city.train_queue.empty(); });

    while (strait.carry_one(anna)) {
        EXPECT_EQ(anna.game.build_queue.size(), 1u) << "after " << strait.kinds.back();
        EXPECT_EQ(anna.game.train_queue.size(), 1u) << "after " << strait.kinds.back();
    }
    EXPECT_EQ(std::ranges::count(strait.kinds, StateMessage::KIND), 2);
    EXPECT_EQ(accepted, 1);

    // A question that nobody answers in time; what comes later is no answer to the next one.
    const json::Raw late = [&] {
        auto asked = anna.session.k("profile", "[\"\"]", 0.05);
        strait.run(anna, [&] { return asked.done(); });
        return asked.take();
    }();
    EXPECT_NE(late.text.find("Сервер не ответил"), std::string::npos) << late.text;
    strait.is_calm = true;
    auto asked = anna.session.ask(request::rename, std::string("Аня"));
    strait.run(anna, [&] { return asked.done(); });
    EXPECT_EQ(asked.take().text, "Имя изменено");
}

TEST(Trouble, of_slow_answers_brings_no_army_home_before_the_kingdom_does) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");
    const GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    const MapObject* const camp = staging::nearest(anna.game, ObjectKind::camp);
    ASSERT_TRUE(camp);
    const OrNone<HeroId> hero = anna.game.heroes.begin()->first;
    ASSERT_TRUE(action::send_march(anna.game, camp->id, Army{{{TroopType::infantry, 1}, 10}}, hero,
                                   MarchKind::attack));
    strait.run(anna, [&] { return !city.marches.empty(); });

    // There it may have got farther by the time it hears that it is to come back.
    strait.is_calm = false;
    ASSERT_TRUE(action::recall(anna.game, Id(anna.game.marches.front().id)));
    rules::tick(anna.game, anna.game.now() + 60);
    EXPECT_EQ(anna.toasts, std::vector<std::string>());
    EXPECT_EQ(anna.game.marches.size(), 1u);

    strait.run(anna, [&] { return city.marches.empty() || city.marches.front().phase == MarchPhase::back; });
    shore.kingdom.wait(60);
    strait.is_calm = true;
    strait.run(anna, [&] { return anna.game.marches.empty() && !anna.toasts.empty(); });
    EXPECT_EQ(anna.toasts, std::vector<std::string>{"Отряд вернулся в город"});
}

TEST(Trouble, of_slow_answers_ends_no_work_before_the_kingdom_does) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");
    GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    city.wounded = {{{TroopType::infantry, 1}, 10}};
    city.touch();
    strait.run(anna, [&] { return !anna.game.wounded.empty(); });

    strait.is_calm = false;
    ASSERT_TRUE(action::start_heal(anna.game));
    ASSERT_TRUE(action::start_train(anna.game, TroopType::infantry, 1, 1));
    rules::tick(anna.game, anna.game.now() + 60);
    EXPECT_EQ(anna.toasts, std::vector<std::string>());

    strait.run(anna, [&] { return !city.train_queue.empty(); });
    shore.kingdom.wait(60);
    strait.is_calm = true;
    strait.run(anna, [&] { return anna.toasts.size() >= 2 && anna.game.heal_queue.empty(); });
    auto heads = anna.session.ask(request::report_heads);
    strait.run(anna, [&] { return heads.done(); });
    EXPECT_EQ(anna.toasts.size(), 2u) << text::join(anna.toasts, "; ");
}

TEST(Trouble, of_a_thin_line_tells_nothing_twice) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");
    const GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    ASSERT_TRUE(action::start_train(anna.game, TroopType::infantry, 1, 1));
    strait.run(anna, [&] { return !city.train_queue.empty() && anna.game.ordered_at == 0; });

    // The kingdom's word is short, and comes before the state.
    strait.is_calm = false;
    shore.kingdom.wait(60);
    strait.run(anna, [&] { return strait.carry_one(anna); });
    while (strait.carry_one(anna)) {
    }
    EXPECT_EQ(anna.toasts.size(), 1u) << text::join(anna.toasts, "; ");
}

TEST(Trouble, of_slow_answers_never_makes_a_report_unread) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");
    rules::add_report(*shore.kingdom.realm.player(anna.game.uid), {.title = "Победа"});
    strait.run(anna, [&] { return !anna.game.reports.empty(); });

    auto heads = anna.session.ask(request::report_heads);  // as they are before he reads it
    ASSERT_TRUE(action::mark_read(anna.game, Id(anna.game.reports.front().id)));
    strait.run(anna, [&] { return heads.done(); });
    EXPECT_TRUE(anna.game.reports.front().read);
}

TEST(Trouble, of_a_kick_ends_what_was_still_to_be_said) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");
    strait.say(ToastMessage{"Стройка готова"});
    strait.say(KickedMessage{"device"});
    strait.run(anna, [&] { return anna.session.state() == Net::State::kicked; });
    anna.toasts.clear();
    anna.session.stay_here();
    strait.run(anna, [&] { return anna.entered == 2; });
    EXPECT_EQ(anna.toasts, std::vector<std::string>());
}

TEST(Trouble, of_a_line_that_breaks_amid_orders_ends_with_the_kingdoms_word) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");
    const GameState& city = *shore.kingdom.realm.player(anna.game.uid);

    // The first order arrives and its answer doesn't; the second one never arrives.
    strait.is_calm = false;
    ASSERT_TRUE(action::start_upgrade(anna.game, "town_hall"));
    strait.run(anna, [&] { return !city.build_queue.empty(); });
    ASSERT_TRUE(action::start_train(anna.game, TroopType::infantry, 1, 5));
    auto asked = anna.session.ask(request::rename, std::string("Аня"));
    strait.cut();
    strait.is_calm = true;
    strait.run(anna, [&] { return anna.entered == 2; });

    ASSERT_TRUE(asked.done());
    EXPECT_EQ(asked.take().text, "Нет связи с королевством");
    EXPECT_EQ(anna.toasts.back(), "Связь прервалась — последние действия могли не дойти");
    EXPECT_EQ(anna.game.build_queue.size(), 1u);
    EXPECT_TRUE(anna.game.train_queue.empty());
    EXPECT_TRUE(city.train_queue.empty());
}

TEST(Trouble, of_a_kingdom_that_lets_nobody_in_is_read_until_it_does) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    std::vector<std::string> told;
    const Connection heard =
        anna.session.status_changed.connect([&](const std::string& status) { told.push_back(status); });
    ASSERT_TRUE(shore.run({&anna}, anna.session.sign_up("anna", "password")).ok);
    strait.is_calm = false;
    anna.session.enter(Race::humans, "Анна");
    strait.run(anna, [&] { return !shore.kingdom.realm.players().empty(); });
    strait.say(ErrorMessage{.text = "В королевстве нет места"});
    strait.run(anna, [&] { return anna.session.state() == Net::State::off; });
    EXPECT_EQ(told.back(), "В королевстве нет места");
    strait.is_calm = true;
    strait.run(anna, [&] { return anna.entered == 1; });
    EXPECT_EQ(told.back(), "");
}

TEST(Trouble, with_the_backend_leaves_the_kingdom_alone_and_the_chat_comes_back) {
    Shore shore;
    Shore::Device anna(shore, "anna"), boris(shore, "boris");
    shore.arrive(anna, "anna");
    shore.arrive(boris, "boris");
    const auto all_hear = [&] {
        return anna.session.is_joined(ChatRoom::world) && boris.session.is_joined(ChatRoom::world);
    };
    shore.run({&anna, &boris}, all_hear);
    shore.play({&anna, &boris}, 1);  // by then she sees his city
    EXPECT_TRUE(anna.session.say(ChatRoom::world, "Раз"));
    shore.run({&anna, &boris}, [&] { return boris.session.history(ChatRoom::world).size() == 1; });

    shore.close_backend();
    shore.run({&anna, &boris}, [&] { return !anna.session.is_joined(ChatRoom::world); });
    EXPECT_FALSE(anna.session.say(ChatRoom::world, "Два"));
    EXPECT_TRUE(action::start_upgrade(anna.game, "town_hall"));

    shore.reopen_backend();
    shore.run({&anna, &boris}, all_hear);
    boris.game.pname = "anna";  // he says that he is somebody else
    EXPECT_TRUE(boris.session.say(ChatRoom::world, "Три"));
    shore.run({&anna, &boris}, [&] { return anna.session.history(ChatRoom::world).size() > 1; });
    const auto lines = anna.session.history(ChatRoom::world);
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines.back().text, "Три");
    EXPECT_EQ(lines.back().ruler, "boris");
    EXPECT_EQ(anna.entered, 1);
}

TEST(Trouble, of_waiting_is_spared_to_a_phone_that_sleeps) {
    Shore shore;
    Shore::Device anna(shore, "anna");
    shore.arrive(anna, "anna");
    constexpr double WAITS_FOR = 1, SLEEPS_FOR = 3.2;
    auto asked = anna.session.k("rename", "[\"Аня\"]", WAITS_FOR);
    std::this_thread::sleep_for(std::chrono::duration<double>(SLEEPS_FOR));
    const json::Raw answer = shore.run({&anna}, std::move(asked));
    EXPECT_NE(answer.text.find("Имя изменено"), std::string::npos) << answer.text;
}

TEST(Trouble, of_a_long_way_loses_neither_reports_nor_other_words) {
    Shore shore;
    Strait strait(shore);
    shore.game_port = strait.port();
    Shore::Device anna(shore, "anna");
    strait.arrive(anna, "anna");

    // Nobody waits for the report any more when it comes.
    Report report{.id = "r1", .kind = ReportKind::camp, .title = "Победа"};
    anna.game.reports = {rules::headed_report(rules::report_head(report))};
    strait.is_calm = false;
    const int before = strait.orders;
    static_cast<void>(anna.session.fetch_report(report.id));
    strait.run(anna, [&] { return strait.orders > before; });
    strait.say(RequestAckMessage{strait.orders, {json::text(ReportAnswer{.report = report}, Form::wire)}});
    strait.run(anna, [&] { return !anna.game.reports.front().head; });

    // The toast that tells the result of a fight too early is dropped, and no other.
    anna.toasts.clear();
    const auto fight = anna.session.ask(request::arena_fight, Id("u2"), std::vector<HeroId>());
    strait.run(anna, [&] { return strait.orders > before + 1; });
    const DuelAnswer won{.text = "Победа на арене", .replay = ArenaReplay()};
    strait.say(RequestAckMessage{strait.orders, {json::text(won, Form::wire)}});
    for (const char* const said : {"Стройка готова", "Победа на арене", "Победа на арене"})
        strait.say(ToastMessage{said});
    strait.run(anna, [&] { return anna.toasts.size() == 2; });
    EXPECT_EQ(anna.toasts, (std::vector<std::string>{"Стройка готова", "Победа на арене"}));
}

TEST(Mirror, keeps_what_the_player_reads_and_refuses_what_no_phone_can_hold) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    mirror.reports().open = "r0";
    for (int i = 0; i < 13; ++i) {
        const Report report{
            .id = Id("r" + std::to_string(i)), .kind = ReportKind::camp, .time = std::int64_t{60} * i};
        mirror.take(
            ReportMessage{.version = i, .head = rules::report_head(report), .report = Written(report)});
    }
    ASSERT_EQ(game.reports.size(), 13u);
    EXPECT_FALSE(game.reports.back().head) << "the open one";
    EXPECT_TRUE(game.reports[11].head);
    EXPECT_EQ(std::ranges::count_if(game.reports, [](const Report& report) { return !report.head; }), 10);

    EXPECT_FALSE(mirror.take(WorldMessage{.size = 1'000'000'000, .map_v = 2}));
    // Nor does it harm what follows such a map.
    EXPECT_FALSE(mirror.take(FogMessage()));
    EXPECT_FALSE(mirror.take_state(StateMessage()));
}

/// A player whom a kingdom lets in.
struct Entering {
    Stand kingdom;
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    const StateMessage state{Stand::START, 0, Written<SaveState>(kingdom.join("u1"))};
    int entered = 0;
    const Connection heard = mirror.entered.connect([this] { ++entered; });

    Entering() { mirror.attach(game, clock); }
};

TEST(Mirror, lets_a_player_in_whose_city_moves_before_he_has_seen_it) {
    Entering player;
    const Kingdom& land = player.kingdom.realm.home.kingdom;
    WorldMessage world{.seed = land.seed(), .size = land.size(), .map_v = land.map_v(), .now = Stand::START};
    player.mirror.take(world);
    world.moved = true;
    player.mirror.take(world);
    player.mirror.take_state(player.state);
    EXPECT_EQ(player.entered, 1);
    player.mirror.take(world);
    player.mirror.take_state(player.state);
    EXPECT_EQ(player.entered, 1);
}

TEST(Mirror, leaves_a_land_only_with_a_state_that_it_can_read) {
    Entering player;
    StateMessage unreadable = player.state;
    unreadable.state.text = "{}";
    player.mirror.take(WorldMessage{.seed = 1, .now = Stand::START});
    player.mirror.take_state(player.state);
    const Kingdom* const seen = player.game.kingdom;
    player.mirror.take(WorldMessage{.seed = 2, .now = Stand::START});
    EXPECT_FALSE(player.mirror.take_state(unreadable));
    EXPECT_EQ(player.game.kingdom, seen) << "the map still shows it";
    EXPECT_TRUE(player.mirror.take_state(player.state));
    EXPECT_EQ(player.game.kingdom->seed(), 2);
    EXPECT_EQ(player.entered, 2);
}

TEST(Mirror, tells_a_report_once_although_it_was_foreseen_here) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    int told = 0;
    const Connection heard = game.report_added.connect([&](const Report&) { ++told; });
    rules::add_report(game, {.kind = ReportKind::camp, .title = "Победа"});
    const Report report = game.reports.front();
    mirror.take(ReportMessage{.version = 1, .head = rules::report_head(report), .report = Written(report)});
    EXPECT_EQ(told, 1);
}

TEST(Mirror, knows_what_it_has_foreseen_under_any_number) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting}, city{clock, GameState::Mode::deciding};
    Mirror mirror;
    mirror.attach(game, clock);
    std::vector<std::string> told;
    const Connection heard =
        game.report_added.connect([&](const Report& report) { told.push_back(report.title); });
    const auto report = [](const char* title) {
        return Report{.kind = ReportKind::camp, .title = title, .target_id = title};
    };
    for (const char* const title : {"one", "two"}) rules::add_report(game, report(title));
    const auto happens = [&](const char* title) {
        rules::add_report(city, report(title));
        const Report& real = city.reports.front();
        mirror.take(ReportMessage{
            .version = city.reports_v, .head = rules::report_head(real), .report = Written(real)});
    };
    // In the kingdom somebody has attacked his city, too, and both fights ended the other way round.
    for (const char* const title : {"raid", "two", "one"}) happens(title);
    // The next attack is told before the next fight ends here.
    happens("ambush");
    rules::add_report(game, report("three"));
    happens("three");
    EXPECT_EQ(told, (std::vector<std::string>{"one", "two", "raid", "ambush", "three"}));
    const auto all = [](const GameState& state) {
        std::string list;
        for (const Report& each : state.reports) list += text::filled("%s %s\n", each.id.text(), each.title);
        return list;
    };
    EXPECT_EQ(all(game), all(city));

    // What the list of a new connection has is no longer foreseen: the next one comes before it.
    for (GameState* const state : {&game, &city}) rules::add_report(*state, report("four"));
    HeadsMessage heads{.version = city.reports_v};
    for (const Report& each : city.reports) heads.heads.push_back(rules::report_head(each));
    mirror.take(heads);
    EXPECT_TRUE(game.reports.front().head) << "it may have ended otherwise there";
    happens("five");
    EXPECT_EQ(all(game), all(city));
}

TEST(Mirror, knows_a_fight_again_that_has_ended_later_in_the_kingdom) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    int told = 0;
    const Connection heard = game.report_added.connect([&](const Report&) { ++told; });
    Report report{.kind = ReportKind::camp, .title = "Победа", .time = 1000, .battle = BattleReport()};
    report.battle->march = "m1";
    rules::add_report(game, report);
    report.id = "r7";
    report.time += 9;
    report.battle->seconds += 9;
    mirror.take(ReportMessage{.version = 1, .head = rules::report_head(report), .report = Written(report)});
    EXPECT_EQ(told, 1);
    ASSERT_EQ(game.reports.size(), 1u);
    EXPECT_EQ(game.reports.front().id, report.id);
}

TEST(Mirror, tells_no_fight_again_that_has_ended_sooner_in_the_kingdom) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    int told = 0;
    const Connection heard = game.report_added.connect([&](const Report&) { ++told; });
    Report report{.id = "r7", .kind = ReportKind::camp, .time = 1000, .battle = BattleReport()};
    report.battle->march = "m1";
    mirror.take(ReportMessage{.version = 1, .head = rules::report_head(report), .report = Written(report)});
    report.time += 1;
    report.battle->seconds += 1;
    rules::add_report(game, report);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(game.reports.size(), 1u);

    // Nor when only its head has come, and an older state lets it happen again.
    mirror.reports().clear();
    mirror.take(HeadsMessage{.heads = {rules::report_head(report)}});
    rules::add_report(game, report);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(game.reports.size(), 1u);
}

TEST(Mirror, announces_a_raid_on_the_wall_once_whoever_tells_of_it_first) {
    for (const bool foresees : {true, false}) {
        Stand kingdom;
        GameState& city = kingdom.join("u1");
        city.shield_until = 0;
        GameClock clock;
        GameState game{clock, GameState::Mode::predicting};
        Mirror mirror;
        mirror.attach(game, clock);
        int announced = 0;
        const Connection heard = game.wall_fight.connect([&](const Report&) { ++announced; });
        const Kingdom& land = kingdom.realm.home.kingdom;
        mirror.take(WorldMessage{
            .seed = land.seed(), .size = land.size(), .map_v = land.map_v(), .now = Stand::START});
        const auto state = [&] { return StateMessage{kingdom.realm.now(), 0, Written<SaveState>(city)}; };
        const StateMessage before = state();
        rules::launch_ai_attack(city, "raider", kingdom.realm.now(), "Набег");
        ASSERT_EQ(city.incoming.size(), 1u);
        city.incoming[0].arrive = kingdom.realm.now() + 1;
        const StateMessage raid = state();
        mirror.take_state(foresees ? raid : before);

        kingdom.wait(2);
        ASSERT_TRUE(city.incoming.empty());
        const Report& report = city.reports.front();
        const std::vector<FightView> fights{view_of_report(city, report, report.time)};
        if (foresees) {
            mirror.hear(kingdom.realm.now());
            mirror.take(HeadsMessage{});  // from just before
        }
        mirror.take(OthersMessage{.fights = Written(fights), .now = kingdom.realm.now()});
        mirror.take_state(raid);  // it was late
        mirror.hear(kingdom.realm.now());
        EXPECT_EQ(announced, 1) << foresees;
    }
}

TEST(Mirror, tells_of_each_event_although_another_was_like_it) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    std::vector<std::int64_t> told;
    const Connection heard =
        game.report_added.connect([&](const Report& report) { told.push_back(report.time); });
    const auto tell = [&](Id id, std::int64_t time) {
        const Report report{
            .id = id, .kind = ReportKind::market, .title = "Ресурсы доставлены", .time = time};
        mirror.take(ReportMessage{.head = rules::report_head(report), .report = Written(report)});
    };
    tell("r1", 100);
    tell("r2", 101);
    // The kingdom has come back from an old save, and counts on from there.
    mirror.take(HeadsMessage{});
    tell("r1", 500);
    EXPECT_EQ(told, (std::vector<std::int64_t>{100, 101, 500}));
}

TEST(Mirror, leaves_out_words_that_it_has_foreseen) {
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    std::string told;
    const Connection heard = game.toast.connect([&](const Toast& toast) { told += toast.text + ' '; });
    game.toast(Toast("home"));
    mirror.quote("refused");
    for (const char* const text : {"home", "home", "refused", "refused"}) mirror.take(ToastMessage{text});
    EXPECT_EQ(told, "home refused home refused refused ");
}

TEST(Mirror, lets_orders_take_silent_effect_in_a_state_that_lacks_them) {
    constexpr std::int64_t LONG = 3600;
    Stand kingdom;
    GameState& city = kingdom.join("u1");
    city.shield_until = 0;
    rules::launch_ai_attack(city, "raider", kingdom.realm.now(), "Набег");
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    const Kingdom& land = kingdom.realm.home.kingdom;
    mirror.take(
        WorldMessage{.seed = land.seed(), .size = land.size(), .map_v = land.map_v(), .now = Stand::START});
    const StateMessage state{kingdom.realm.now(), 0, Written<SaveState>(city)};
    std::string told;
    const Connection toasts = game.toast.connect([&](const Toast& toast) { told += toast.text + '\n'; });
    const Connection sounds = game.sound.connect([&](std::string_view name) { told += name; });
    const Orders::Unseen order{1, kingdom.realm.now(), "start_upgrade", R"(["town_hall"])"};
    mirror.take_state(state, {&order, 1});
    EXPECT_EQ(game.build_queue.size(), 1u);
    rules::tick(game, kingdom.realm.now() + LONG);
    EXPECT_EQ(game.build_queue.size(), 1u) << "the kingdom has not begun it";
    EXPECT_EQ(game.incoming.size(), 1u) << "whom raiders meet depends on orders that are under way";
    EXPECT_EQ(told, "");
    mirror.take_state(state);
    EXPECT_TRUE(game.build_queue.empty()) << "it was refused";
}

TEST(Mirror, tells_what_the_kingdom_has_ended_first) {
    Stand kingdom;
    GameClock clock;
    GameState game{clock, GameState::Mode::predicting};
    Mirror mirror;
    mirror.attach(game, clock);
    GameState& city = kingdom.join("u1");
    const Kingdom& land = kingdom.realm.home.kingdom;
    mirror.take(
        WorldMessage{.seed = land.seed(), .size = land.size(), .map_v = land.map_v(), .now = Stand::START});
    const auto hear = [&] { mirror.take_state({kingdom.realm.now(), 0, Written<SaveState>(city)}); };
    hear();
    ASSERT_TRUE(rules::start_upgrade(city, "town_hall"));
    hear();

    std::string told;
    const Connection toasts = game.toast.connect([&](const Toast& toast) { told += toast.text + '\n'; });
    const Connection sounds = game.sound.connect([&](std::string_view name) { told += name; });
    kingdom.wait(city.build_queue.front().end - kingdom.realm.now());
    hear();
    EXPECT_EQ(told, "Готово: Ратуша, 2 ур.\nbuilt");
    hear();
    EXPECT_EQ(told, "Готово: Ратуша, 2 ур.\nbuilt") << "once";
}

TEST(Trouble, with_an_answer_about_alliances_is_cleared_up_by_a_look) {
    Shore shore;
    Shore::Device anna(shore, "anna"), boris(shore, "boris");
    shore.arrive(anna, "anna");
    shore.arrive(boris, "boris");
    const auto lose = [&](const char* operation, Trouble::Kind kind = Trouble::Kind::breaks) {
        shore.make_trouble({.operation = operation, .kind = kind});
    };
    lose("/alliance_create");
    const ActionResult founded = shore.run({&anna}, anna.session.alliance_create("Волки", "VLK"));
    EXPECT_EQ(founded.text, "Альянс создан");
    const Id wolves(anna.session.group().id);

    // Even when the look is lost as well, it comes out soon.
    lose("/join");
    lose("/group", Trouble::Kind::fail);
    EXPECT_EQ(shore.run({&boris}, boris.session.alliance_join(wolves)).text, "Нет связи с сервером");
    shore.run({&anna, &boris},
              [&] { return shore.kingdom.realm.player(boris.game.uid)->alliance == wolves; });
    EXPECT_EQ(boris.session.group().tag, "VLK");

    lose("/leave");
    EXPECT_EQ(shore.run({&boris}, boris.session.alliance_leave()).text, "Вы вышли из альянса");
}

TEST(Trouble, with_accounts_is_unknown_to_a_kingdom_for_tests) {
    Shore shore;
    Shore::Device anna(shore, "anna",
                       {.stand_port = shore.game_port, .comes_as = Race::humans, .name = "Анна"});
    anna.session.enter();
    EXPECT_EQ(shore.run({&anna}, anna.session.alliance_create("Волки", "VLK")).text, "стенд без Nakama");
}

TEST(Trouble, keeps_no_alliance_from_the_kingdom) {
    Shore shore;
    Shore::Device anna(shore, "anna"), boris(shore, "boris");
    shore.arrive(anna, "anna");
    shore.arrive(boris, "boris");
    const auto alliance_of = [&](const Shore::Device& device) {
        return shore.kingdom.realm.player(device.game.uid)->alliance.text();
    };

    const ActionResult founded = shore.run({&anna}, anna.session.alliance_create("Волки", "VLK"));
    ASSERT_TRUE(founded) << founded.text;
    const std::string wolves = anna.session.group().id;
    EXPECT_EQ(alliance_of(anna), wolves);

    // The kingdom is away while the other one joins.
    shore.close_gate();
    const auto known = shore.run({&boris}, boris.session.alliance_list("Вол"));
    ASSERT_TRUE(known && known->size() == 1);
    ASSERT_TRUE(shore.run({&boris}, boris.session.alliance_join(known->front().id)));
    EXPECT_EQ(boris.session.group().tag, "VLK");
    EXPECT_EQ(alliance_of(boris), "");
    shore.gate = shore.open_gate();
    shore.run({&anna, &boris}, [&] { return alliance_of(boris) == wolves; });
    shore.run({&anna, &boris}, [&] {
        return anna.session.is_joined(ChatRoom::alliance) && boris.session.is_joined(ChatRoom::alliance);
    });
    boris.session.say(ChatRoom::alliance, "Я с вами");
    shore.run({&anna, &boris}, [&] { return !anna.session.history(ChatRoom::alliance).empty(); });
    EXPECT_EQ(anna.session.history(ChatRoom::alliance).back().text, "Я с вами");

    // It doesn't hear at first that he leaves, either.
    shore.close_gate();
    ASSERT_TRUE(shore.run({&boris}, boris.session.alliance_leave()));
    EXPECT_TRUE(boris.session.history(ChatRoom::alliance).empty());
    shore.gate = shore.open_gate();
    shore.run({&anna, &boris}, [&] { return alliance_of(boris).empty(); });
    EXPECT_EQ(alliance_of(anna), wolves);
}

}  // namespace
