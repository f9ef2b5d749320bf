#include <regex>

#include "staging/dev_words.h"
#include "tests/screens/player.h"
#include "tests/session/shore.h"

namespace {

/// In a real kingdom, with orders under way.
TEST(Words, a_client_leaves_and_comes_back) {
    Shore shore;
    PlayerSession session(shore.wire, shore.rules_of("phone"));
    dev::Player player(
        session_app(),
        {.audio = Audio::Output::NONE, .net = &session, .watched = false, .tells_story = false});
    const auto wait_until = [&](auto done) {
        const double end = clocks::steady() + 60;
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

    testing::internal::CaptureStdout();
    player.obey(DevWords(std::vector<std::string>{"relogin"}));
    wait_until([&] { return player.has_obeyed(); });
    EXPECT_TRUE(std::regex_match(testing::internal::GetCapturedStdout(),
                                 std::regex("relogin 1: вошёл за \\d+ мс\nrelogin 2: вошёл за \\d+ мс\n")));
}

}  // namespace
