#include "screens/hud/fire_banner.h"

#include <algorithm>

#include "base/format.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/city/buildings.h"
#include "game/defence/actions.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/body.h"
#include "screens/shell/outlook.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/list.h"

std::string fire_text(const WallView& wall, double lost_a_minute, bool online) {
    const double holds = wall.durability / std::max(1.0, lost_a_minute) * 60;
    if (holds >= wall.burns_for) return "Город горит · " + mmss(wall.burns_for);
    return (online ? "Город горит · до переноса " : "Город горит · до нуля ") + mmss(holds);
}

FireBanner::FireBanner(Control& root, Shell& shell)
    : shell(shell),
      banner(&root.add<Panel>(UI::box({0.42F, 0.18F, 0.02F, 0.95F}, Colour::hex("ffb04a"), 12, 2, 8))) {
    banner->set_name("fire_banner");
    banner->set_growth(Align::CENTER, Align::BEGIN);
    banner->set_visible(false);
    banner->on_tap = [&shell] { shell.windows.open(window::building, rules::WALL); };
    Row& row = banner->add<Row>(14);
    text = &row.add(UI::label("", 23, WHITE));

    button = &row.add(UI::yellow_button(
        "", [this] { extinguish(); }, 21, 210));
    button->set_name("fire_btn");
    auto face = UI::hbox({}, 6);
    face->set_content_align(Align::CENTER);
    verb = &face->add(UI::outlined("Потушить ·", 21, WHITE));
    face->add(UI::image(UI::icon_tex("gems"), {22, 22}));
    cost = &face->add(UI::outlined("", 21, WHITE));
    button->add(std::move(face));
}

void FireBanner::update(const WallView& wall, double top) {
    const GameState& game = shell.game;
    banner->set_visible(wall.burning() && shell.outlook.on_map() && !shell.windows.is_open());
    if (!banner->visible()) return;
    const int gems = data().game.wall.extinguish_gems;
    text->set_text(fire_text(wall, rules::wall_burn_min(wall.max), !game.is_offline()));
    verb->set_text(game.gems < gems ? "Нужно" : "Потушить ·");
    cost->set_text(std::to_string(gems));
    UI::why(*button, waits() ? "Тушим…" : rules::extinguish_block(game));
    banner->place(Control::TOP_CENTER, {0, top, 0, top});
}

bool FireBanner::waits() const { return frames::now() < waits_until; }

void FireBanner::extinguish() {
    constexpr double WAITS = 4;
    if (waits()) return;
    const auto done = action::extinguish(shell.game);
    if (!done) return shell.toasts.show(done.text);
    shell.sound.play("done");
    waits_until = shell.game.link() ? frames::now() + WAITS : 0;
    done.after_ok([this, here = Handle<Panel>(*banner), text = done.text](const ActionResult&) {
        if (!here) return;
        waits_until = 0;
        shell.toasts.show(text);
    });
}
