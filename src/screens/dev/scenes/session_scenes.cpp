/*
 * Walks through the start of a session: signing up and in, choosing a race, losing the connection,
 * and being sent away. A scene brings the player to a page, by coming for the first time or by
 * settling and being logged out, then types and presses as a person would. The kingdom's troubles
 * are switched on between these steps, and the place of that switch decides which page has to deal
 * with them.
 */
#include "screens/dev/scenes.h"
#include "screens/windows/account/list.h"

namespace {

using dev::Player;
using dev::Stage;

/// On the page for signing in, with a login that exists.
Player& return_after_logout(Stage& stage) {
    // The player settles before being logged out, so the account exists and the page needs a
    // password alone, which is what try_password types.
    Player& player = stage.settle();
    stage.kingdom.logout();
    player.wait(0.1);
    player.press("have_btn");
    return player;
}

// Sends the form as it stands, so a login that isn't there yet must be typed before. The second at
// the end lets the kingdom's answer arrive, which matters when tries follow one another.
void try_password(Player& player, const std::string& password) {
    player.type("password", password);
    player.press("main_btn");
    player.wait(1);
}

}  // namespace

dev::Scenes dev::session_scenes() {
    return {
        {"account_start", [](Stage& stage) { stage.come(); }},
        {"account_register",
         [](Stage& stage) {
             Player& player = stage.come();
             player.press("start_btn");
             player.type("login", "hero");
         }},
        {"account_keyboard",
         [](Stage& stage) {
             Player& player = return_after_logout(stage);
             player.type("password", "1234");
             show_keyboard(player);
         }},
        {"account_register_errors",
         [](Stage& stage) {
             // A login of one letter and a short password, and the form isn't sent: the last press
             // goes back to the login field, not to the main button.
             Player& player = stage.come();
             player.press("start_btn");
             player.type("login", "я");
             player.type("password", "1234");
             player.press("login");
         }},
        {"account_login",
         [](Stage& stage) {
             // The login is known here, so it is the password that the kingdom turns down.
             Player& player = return_after_logout(stage);
             try_password(player, "12");
         }},
        {"account_expired",
         [](Stage& stage) {
             Player& player = stage.settle();
             stage.kingdom.kick(Net::Kick::password);
             player.wait(0.1);
         }},
        {"account_unknown",
         [](Stage& stage) {
             // The opposite of account_login: the password is long enough, but nobody has this
             // login.
             Player& player = stage.come();
             player.press("have_btn");
             player.type("login", "nobody");
             try_password(player, "12345678");
         }},
        {"account_locked",
         [](Stage& stage) {
             Player& player = return_after_logout(stage);
             // Each try waits for its answer, so the kingdom counts five wrong passwords one after
             // another, not a single burst.
             for (int i = 0; i < 5; ++i) try_password(player, "1");
         }},
        {"account_forgot", [](Stage& stage) { return_after_logout(stage).press("forgot"); }},
        {"account_nonet",
         [](Stage& stage) {
             Player& player = return_after_logout(stage);
             // Cut after the page is reached but before the form is sent, so it is this request
             // that gets no answer.
             stage.kingdom.cut();
             try_password(player, "12345678");
         }},
        {"race",
         [](Stage& stage) {
             // The whole way of signing up, which ends at the choice of a race; the wait is for
             // the new account to be accepted.
             Player& player = stage.come();
             player.press("start_btn");
             player.type("login", "hero_1");
             player.type("password", "12345678");
             player.press("main_btn");
             player.wait(1);
         }},
        {"race_alone", [](Stage& stage) { stage.alone({}); }},
        {"race_confirm", [](Stage& stage) { stage.alone({}).press("choose_orcs"); }},
        {"connecting",
         [](Stage& stage) {
             // The account is made while the kingdom still answers. Then the player comes again to
             // a kingdom that is cut off, and stays at connecting.
             stage.settle();
             stage.kingdom.cut();
             stage.come();
         }},
        {"trouble",
         [](Stage& stage) {
             // The same loss of connection as in "nonet", looked at after 5 seconds instead of 12,
             // when the game shows less alarm.
             Player& player = stage.settle();
             stage.kingdom.cut();
             player.wait(5);
         }},
        {"nonet",
         [](Stage& stage) {
             Player& player = stage.settle();
             stage.kingdom.cut();
             player.wait(12);
         }},
        {"kicked",
         [](Stage& stage) {
             // Differs from account_expired only in the reason for the kick, which leads to
             // another message.
             Player& player = stage.settle();
             stage.kingdom.kick(Net::Kick::other_device);
             player.wait(0.1);
         }},
        {"old_client",
         [](Stage& stage) {
             Player& player = stage.settle();
             stage.kingdom.refuse_version("https://tarvelia.example/download/");
             player.wait(2);
         }},
        {"logout",
         [](Stage& stage) {
             Player& player = stage.settle();
             player.windows().open(window::logout);
             player.wait(1);
         }},
        {"password",
         [](Stage& stage) {
             Player& player = stage.settle();
             player.windows().open(window::password);
             // The window has to be open before its fields can be typed into.
             player.wait(0.1);
             player.type("old_pass", "1234");
             player.type("new_pass", "12345678");
             player.press("pass_save");
             player.wait(1);
         }},
    };
}
