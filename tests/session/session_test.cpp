/*
 * The tests play whole stories with one or two devices against a backend and a kingdom in the same
 * process. A call on a session or an action only starts something; shore.run() then moves messages
 * until the awaited state shows. Results are compared on both sides, in the device's own game and
 * in the kingdom's realm, since the device predicts its actions before the kingdom answers.
 */
#include "backend/database.h"
#include "base/text.h"
#include "staging/land.h"
#include "tests/session/shore.h"

namespace {

TEST(Session, brings_a_newcomer_into_the_kingdom_where_his_orders_count) {
    Shore shore;
    Shore::Device anna(shore, "anna");
    const auto answer = shore.run({&anna}, anna.session.sign_up(" Anna ", "password"));
    ASSERT_TRUE(answer.ok && answer.is_new) << answer.error;

    // A newcomer enters in two steps: without a race the session only reports need_race, and the
    // second enter() brings race and name.
    anna.session.enter();
    shore.run({&anna}, [&] { return anna.needs_race; });
    anna.session.enter(Race::elves, "Анна");
    shore.run({&anna}, [&] { return anna.entered == 1; });
    EXPECT_EQ(anna.game.race, Race::elves);
    EXPECT_EQ(anna.game.pname, "Анна");
    ASSERT_TRUE(anna.game.kingdom);
    EXPECT_EQ(anna.game.kingdom->objects.of(ObjectKind::player).size(), 1u);
    EXPECT_NEAR(anna.clock.now(), static_cast<double>(shore.kingdom.realm.now()), 2);

    bool accepted = false;
    const auto call = action::start_upgrade(anna.game, "town_hall");
    ASSERT_TRUE(call) << rules::upgrade_block(anna.game, "town_hall");
    call.after_ok([&](const ActionResult&) { accepted = true; });
    // Nothing has run since the action, so this entry is the device's own prediction.
    EXPECT_EQ(anna.game.build_queue.size(), 1u);
    shore.run({&anna}, [&] { return accepted; });
    const GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    EXPECT_EQ(city.build_queue.size(), 1u);
    // Equal ends show that device and kingdom reckon the same duration from the same time.
    EXPECT_EQ(anna.game.build_queue.front().end, city.build_queue.front().end);

    const Reply renamed = shore.run({&anna}, anna.session.ask(request::rename, std::string("Аня")));
    EXPECT_TRUE(renamed.ok) << renamed.text;
    // The reply does not wait for the new name to show in the game, so that is awaited separately.
    shore.run({&anna}, [&] { return anna.game.pname == "Аня"; });
}

TEST(Session, shows_others_and_carries_what_they_say) {
    Shore shore;
    Shore::Device anna(shore, "anna"), boris(shore, "boris");
    shore.arrive(anna, "anna");
    shore.arrive(boris, "boris", Race::orcs);

    const MapObject* const camp = staging::nearest(boris.game, ObjectKind::camp);
    ASSERT_TRUE(camp);
    const OrNone<HeroId> hero = boris.game.heroes.begin()->first;
    const auto sent = action::send_march(boris.game, camp->id, Army{{{TroopType::infantry, 1}, 10}}, hero,
                                         MarchKind::attack);
    ASSERT_TRUE(sent) << sent.text;
    // A march shows to others only as the kingdom's time passes, so play() is used here, for at
    // most four seconds.
    for (int i = 0; i < 4 && anna.session.others().empty(); ++i) shore.play({&anna, &boris}, 1);
    ASSERT_EQ(anna.session.others().size(), 1u);
    EXPECT_EQ(anna.session.others().front().name, "boris");
    // boris has a march under way, yet his own session does not list it among the others.
    EXPECT_TRUE(boris.session.others().empty());

    // Both have to be in the room first: anna to be allowed to speak, boris to hear her.
    shore.run({&anna, &boris}, [&] {
        return anna.session.is_joined(ChatRoom::world) && boris.session.is_joined(ChatRoom::world);
    });
    EXPECT_TRUE(anna.session.say(ChatRoom::world, "  Привет  "));
    EXPECT_FALSE(anna.session.say(ChatRoom::alliance, "Есть кто?"));
    shore.run({&anna, &boris}, [&] { return !boris.session.history(ChatRoom::world).empty(); });
    const ChatMessage line = boris.session.history(ChatRoom::world).front();
    // The spaces around the text are gone by the time it reaches boris.
    EXPECT_EQ(line.text, "Привет");
    EXPECT_EQ(line.ruler, "anna");
    EXPECT_FALSE(line.mine);
}

TEST(Session, shows_lines_of_foreign_clients_like_its_own) {
    Shore shore;
    // size() counts bytes: the word takes 16 in UTF-8, so 1492 repeats of two bytes reach 3000,
    // which makes 8 + 2984 = 2992 characters.
    std::string text = "Внимание";
    while (text.size() < 3000) text += "\n!";
    const std::string content = R"({"text":)" + json::text(text) + R"(,"name":)" + json::text("Имя" + text) +
                                R"(,"tag":"\n\n\nТЕГИ\n"})";
    // The line is written straight into the database while the backend is down, so it passes none
    // of the checks of say() and anna meets it as stored history.
    shore.close_backend();
    Database(shore.folder.string() + "/backend.db")
        .change("INSERT INTO lines(channel, message) VALUES('1.world', ?)",
                json::text(ChannelMessage{.message_id = "1", .username = "foreign", .content = content}));
    shore.reopen_backend();

    Shore::Device anna(shore, "anna");
    shore.arrive(anna, "anna");
    shore.run({&anna}, [&] { return !anna.session.history(ChatRoom::world).empty(); });
    const ChatMessage line = anna.session.history(ChatRoom::world).front();
    EXPECT_EQ(text::length(line.text), LONGEST_CHAT_LINE);
    // Line breaks have become spaces and the long name is cut: 3 + 8 letters and " ! !" leave 15
    // characters.
    EXPECT_EQ(line.ruler, "ИмяВнимание ! !");
    EXPECT_EQ(line.tag, "ТЕГИ");
    EXPECT_EQ((line.text + line.ruler).find('\n'), std::string::npos);
}

TEST(Session, comes_back_by_itself_with_what_the_kingdom_has_decided) {
    Shore shore;
    Shore::Device anna(shore, "anna");
    shore.arrive(anna, "anna");
    // Kept to show below that coming back refreshes the kingdom in place, so pointers to it stay
    // valid.
    const Kingdom* const land = anna.game.kingdom;

    shore.close_gate();
    shore.run({&anna}, [&] { return anna.session.state() == Net::State::off; });
    EXPECT_FALSE(action::start_upgrade(anna.game, "town_hall"));
    EXPECT_EQ(anna.toasts.back(), "Нет связи — действие не выполнено");
    // A request without a connection is answered with an error at once or soon, and does not hang
    // until the deadline.
    const Reply refused = shore.run({&anna}, anna.session.ask(request::rename, std::string("Аня")));
    EXPECT_EQ(refused.text, "Нет связи с королевством");

    // Changed in the realm behind the device's back; 4711 can reach the device only with the state
    // sent on its return.
    GameState& city = *shore.kingdom.realm.player(anna.game.uid);
    city.resources[Resource::food] = 4711;
    shore.gate = shore.open_gate();
    // No enter() is called here: the session connects again by itself, and the second entrance is
    // counted.
    shore.run({&anna}, [&] { return anna.entered == 2; });
    EXPECT_EQ(anna.game.resources[Resource::food], 4711);
    EXPECT_EQ(anna.game.kingdom, land) << "the same land was made anew";
}

TEST(Session, belongs_to_the_device_that_signed_in_last_and_to_the_newest_password) {
    Shore shore;
    Shore::Device phone(shore, "phone"), tablet(shore, "tablet");
    shore.arrive(phone, "anna");
    std::optional<Net::Kick> kicked;
    const Connection heard = phone.session.kicked.connect([&](Net::Kick why) { kicked = why; });

    const auto wrong = shore.run({&tablet}, tablet.session.sign_in("anna", "wrong password"));
    EXPECT_EQ(wrong.error, "Неверный пароль");
    ASSERT_TRUE(shore.run({&tablet}, tablet.session.sign_in("anna", "password")).ok);
    tablet.session.enter();
    // The tablet's entrance is what pushes the phone out, so both devices must keep passing
    // messages.
    shore.run({&phone, &tablet}, [&] { return kicked && tablet.entered == 1; });
    EXPECT_EQ(kicked, Net::Kick::other_device);

    // Cleared so that the first kick is not taken for a later one; stay_here() then claims the
    // place back for the phone.
    kicked.reset();
    phone.session.stay_here();
    shore.run({&phone, &tablet}, [&] { return phone.entered == 2; });
    // Sessions are told apart by the second in which they began.
    const Task<> second = shore.wire.pause(1);
    shore.run({&phone}, [&] { return second.done(); });
    ASSERT_TRUE(shore.run({&phone}, phone.session.change_password("password", "a new password")).ok);
    // The backend changes the password, but the kingdom has to learn of it before it can turn away
    // the tablet's older session.
    shore.await_cut(phone);
    tablet.session.stay_here();
    std::optional<Net::SignIn> asked;
    const Connection asks = tablet.session.need_account.connect([&](Net::SignIn why) { asked = why; });
    // Either outcome ends the wait; the checks below then decide whether the tablet lost its
    // session while the phone stayed connected.
    shore.run({&phone, &tablet}, [&] { return asked || tablet.session.state() == Net::State::kicked; });
    EXPECT_FALSE(tablet.session.has_session());
    EXPECT_EQ(phone.session.state(), Net::State::open);
}

TEST(Session, leaves_nothing_of_a_player_who_signs_out) {
    Shore shore;
    Shore::Device device(shore, "device");
    shore.arrive(device, "anna");
    shore.run({&device}, [&] { return device.session.is_joined(ChatRoom::world); });
    device.session.say(ChatRoom::world, "Привет");
    shore.run({&device}, [&] { return !device.session.history(ChatRoom::world).empty(); });

    // No run() follows before the checks, so logout() has to clear game, chat and session by the
    // time it returns. Only the login name stays.
    device.session.logout();
    EXPECT_FALSE(device.game.has_game());
    EXPECT_TRUE(device.session.history(ChatRoom::world).empty());
    EXPECT_FALSE(device.session.has_session());
    EXPECT_EQ(device.session.login_name, "anna");

    // The same device object serves the next player, so a leftover of anna would show up as the
    // wrong race.
    shore.arrive(device, "boris", Race::dwarves);
    EXPECT_EQ(device.game.race, Race::dwarves);

    // Nor when somebody else signs in after a session that has ended by itself.
    ASSERT_TRUE(shore.run({&device}, device.session.sign_up("carla", "password")).ok);
    EXPECT_FALSE(device.game.has_game());
}

}  // namespace
