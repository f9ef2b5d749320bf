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
    : shell_(shell),
      banner_(&root.add<Panel>(UI::box({0.42F, 0.18F, 0.02F, 0.95F}, Colour::hex("ffb04a"), 12, 2, 8))) {
    banner_->set_name("fire_banner");
    banner_->set_growth(Align::CENTER, Align::BEGIN);
    banner_->set_visible(false);
    banner_->on_tap = [&shell] { shell.windows.open(window::building, rules::WALL); };
    Row& row = banner_->add<Row>(14);
    text_ = &row.add(UI::label("", 23, WHITE));

    button_ = &row.add(UI::yellow_button(
        "", [this] { extinguish(); }, 21, 210));
    button_->set_name("fire_btn");
    auto face = UI::hbox({}, 6);
    face->set_content_align(Align::CENTER);
    verb_ = &face->add(UI::outlined("", 21, WHITE));
    face->add(UI::image(UI::icon_tex("gems"), {22, 22}));
    cost_ = &face->add(UI::outlined("", 21, WHITE));
    button_->add(std::move(face));
}

void FireBanner::update(const WallView& wall, double top) {
    const GameState& game = shell_.game;
    banner_->set_visible(wall.burning() && shell_.outlook.on_map() && !shell_.windows.is_open());
    if (!banner_->visible()) return;
    const int gems = data().game.wall.extinguish_gems;
    text_->set_text(fire_text(wall, rules::wall_burn_min(wall.max), !game.is_offline()));
    verb_->set_text(game.gems < gems ? "Нужно" : "Потушить ·");
    cost_->set_text(std::to_string(gems));
    UI::why(*button_, waits() ? "Тушим…" : rules::extinguish_block(game));
    banner_->place(Control::TOP_CENTER, {0, top, 0, top});
}

bool FireBanner::waits() const { return frames::now() < waits_until_; }

void FireBanner::extinguish() {
    constexpr double WAITS = 4;
    if (waits()) return;
    const auto done = action::extinguish(shell_.game);
    if (!done) return shell_.toasts.show(done.text);
    shell_.sound.play("done");
    waits_until_ = shell_.game.link() ? frames::now() + WAITS : 0;
    done.after_ok([this, here = Handle<Panel>(*banner_), text = done.text](const ActionResult&) {
        if (!here) return;
        waits_until_ = 0;
        shell_.toasts.show(text);
    });
}
