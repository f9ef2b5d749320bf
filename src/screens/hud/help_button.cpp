#include "screens/hud/help_button.h"

#include "game/state.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/outlook.h"
#include "screens/shell/toasts.h"

HelpButton::HelpButton(Control& layer, Shell& shell)
    : shell(shell),
      button(layer.add(UI::menu_button(
          "help", "Помочь", [this] { button.tasks().add(help()); }, 84))) {
    button.set_name("help_btn");
    button.set_growth(Align::END, Align::END);
    button.button().set_halo(true);
    button.set_visible(false);
}

void HelpButton::refresh(Vec2 corner) {
    const bool has_allies = !shell.game.is_offline() && !shell.game.alliance.empty();
    const int waiting = has_allies ? shell.net.alliance().help : 0;
    UI::set_badge(button, waiting);
    button.place(Control::TOP_LEFT, {corner.x, corner.y, corner.x, corner.y});
    button.set_visible(waiting > 0 && shell.outlook.is_calm());
}

Task<> HelpButton::help() {
    button.set_visible(false);
    const HelpAnswer answer = co_await shell.net.help_all();
    shell.toasts.show(answer.text.empty() ? "Нет связи" : answer.text);
    shell.sound.play(answer.ok ? "help" : "click");
}
