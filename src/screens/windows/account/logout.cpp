/*
 * Asks the player to confirm before the account is left, and reminds him of the login name with
 * which he can return.
 */
#include "base/format.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/account/list.h"

void logout_window(Body& body) {
    Net& net = body.shell.net;
    body.set_title("Выйти из аккаунта?");
    body.set_compact({760, 0});
    body.add(UI::label(text::filled("Вернуться можно по логину «%s» и паролю — с этого или другого телефона.",
                                    net.login_name),
                       24, UI::CREAM, true));
    auto leave = UI::gold_button(
        "Выйти",
        [&body, &net] {
            // The window closes first; net has its own capture, so the logout does not go through
            // body.
            body.close();
            net.logout();
        },
        24, 260);
    leave->set_name("logout_ok");
    body.add(UI::hbox({std::move(leave), UI::button(
                                             "Отмена", [&body] { body.close(); }, 24, 220)},
                      16));
}
