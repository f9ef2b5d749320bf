#include "screens/hud/help_button.h"

#include "game/state.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/outlook.h"
#include "screens/shell/toasts.h"

HelpButton::HelpButton(Control& layer, Shell& shell)
    : shell_(shell),
      button_(layer.add(UI::menu_button(
          "help", "Помочь", [this] { button_.tasks().add(help()); }, 84))) {
    button_.set_name("help_btn");
    button_.set_growth(Align::END, Align::END);
    button_.button().set_halo(true);
    button_.set_visible(false);
}

void HelpButton::refresh(Vec2 corner) {
    const bool has_allies = !shell_.game.is_offline() && !shell_.game.alliance.empty();
    const int waiting = has_allies ? shell_.net.alliance().help : 0;
    UI::set_badge(button_, waiting);
    button_.place(Control::TOP_LEFT, {corner.x, corner.y, corner.x, corner.y});
    button_.set_visible(waiting > 0 && shell_.outlook.is_calm());
}

Task<> HelpButton::help() {
    button_.set_visible(false);
    const HelpAnswer answer = co_await shell_.net.help_all();
    shell_.toasts.show(answer.text.empty() ? "Нет связи" : answer.text);
    shell_.sound.play(answer.ok ? "help" : "click");
}
