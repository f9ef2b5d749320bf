#include "screens/hud/ruler_panel.h"

#include "base/format.h"
#include "game/city/buildings.h"
#include "game/heroes/forces.h"
#include "game/progress/ruler.h"
#include "kit/ui.h"
#include "screens/hud/numbers.h"
#include "screens/hud/plaque.h"
#include "screens/hud/shield_card.h"
#include "screens/windows/heroes/list.h"

namespace {

constexpr double PORTRAIT = 130;

}  // namespace

RulerPanel::RulerPanel(Control& root, Shell& shell) : shell_(shell), portrait_(root.add<Control>()) {
    portrait_.set_name("portrait_box");
    portrait_.set_min_size({PORTRAIT, PORTRAIT});
    portrait_.set_position({10, 6});
    portrait_.on_tap = [&shell] { shell.windows.open(window::profile, std::nullopt); };

    auto number = hud_number(24, UI::CREAM);
    power_ = number.get();
    Panel& plaque = root.add(
        hud_plaque(UI::hbox({UI::image(UI::icon_tex("infantry"), {34, 34}), std::move(number)}, 6), 190));
    plaque.set_name("power");
    plaque.set_position({138, 18});

    Style pill = UI::box(Colour::hex("2b5f8f", 0.92F), Colour::hex("bfe6ff"), 14, 2, 4);
    pill.padding = {12, 2, 12, 3};
    Panel& box = root.add<Panel>(pill);
    box.set_name("shield_box");
    box.set_position({140, 74});
    box.set_visible(false);
    box.on_tap = [&shell] { shell.windows.open(window::shield); };
    shield_ = &box;
    shield_left_ = &box.add(UI::outlined("", 21, Colour::hex("e8f7ff")));
}

void RulerPanel::refresh(const HudView& shown) {
    const GameState& game = shell_.game;
    power_->set_text(hud_num(rules::power(game)));
    const auto left = static_cast<double>(shown.shield_until - game.now());
    shield_->set_visible(!game.is_offline() && left > 0);
    if (left > 0) shield_left_->set_text("Щит · " + text::fmt_time(left));
    show_face();
}

void RulerPanel::show_face() {
    const RulerLook look = rules::ruler_prof(shell_.game);
    const int town_hall = rules::building_level(shell_.game, rules::TOWN_HALL);
    const std::string now = text::filled("%s:%s:%d", look.avatar.text(), look.frame.text(), town_hall);
    if (std::exchange(face_, now) == now) return;
    portrait_.clear();
    portrait_.add(UI::avatar(look.avatar.text(), look.frame.text(), PORTRAIT, town_hall))
        .place(Control::FULL);
}
