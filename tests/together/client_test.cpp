#include "tests/screens/player.h"
#include "tests/session/shore.h"

namespace {

/// The whole client, led by touches, with a real backend and a real kingdom.
TEST(Client, leads_a_newcomer_into_the_kingdom_where_he_builds) {
    Shore shore;
    PlayerSession session(shore.wire, shore.rules_of("phone"));
    dev::Player player(
        session_app(),
        {.audio = Audio::Output::NONE, .net = &session, .watched = false, .tells_story = false});
    const auto wait_until = [&](auto done) {
        const double end = clocks::steady() + 30;
        while (!done() && clocks::steady() < end) {
            shore.wire.wait(0.005);
            shore.gate->tell();
            session.pass();
            player.wait(0.02, 0.02);
        }
        ASSERT_TRUE(done());
    };

    player.press_text("Начать игру");
    player.type("login", "anna");
    player.type("password", "password");
    player.press_text("Создать аккаунт");
    wait_until([&] { return player.seen("choose_elves"); });
    player.press("choose_elves");
    player.press_text("Играть за Эльфов");
    wait_until([&] { return player.game().has_game() && player.seen("items_btn"); });

    const GameState* const city = shore.kingdom.realm.player(player.game().uid);
    ASSERT_TRUE(city);
    EXPECT_EQ(city->race, Race::elves);
    action::start_upgrade(player.game(), "town_hall");
    wait_until([&] { return !city->build_queue.empty(); });
    EXPECT_EQ(city->build_queue.front().key, BuildingId("town_hall"));
}

}  // namespace
