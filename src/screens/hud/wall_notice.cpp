#include "screens/hud/wall_notice.h"

#include "engine/animation.h"
#include "game/march/battle_report.h"
#include "game/state.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/shell/window_layer.h"

namespace {

constexpr double TOP = 140;

Style notice_style(const Colour& ground, const char* rim) {
    return UI::box(ground, Colour::hex(rim), 12, 2, 8);
}

}  // namespace

void WallNotice::show(const Report& fight) {
    constexpr double WITHOUT_END = 4, LONGEST = 42, LOOK = 2;
    shell_.sound.play("battle");
    hide();
    const double now = shell_.game.sys_time();
    const auto hold = static_cast<double>(fight.hold_until);
    who_ = fight.battle && !fight.battle->enemy.name.empty() ? fight.battle->enemy.name : fight.target;
    until_ = std::min(hold > now ? hold : now + WITHOUT_END, now + LONGEST);
    end_ = hold > now ? std::optional(hold - LOOK) : std::nullopt;
    fades_ = false;

    Panel& made = layer_.add<Panel>(notice_style({0.45F, 0.06F, 0.04F, 0.95F}, "ff9a7a"));
    panel_ = made;
    made.set_name("WallToast");
    made.place(Control::TOP_CENTER, {0, TOP, 0, TOP});
    made.set_growth(Align::CENTER, Align::BEGIN);
    Row& row = made.add<Row>(14);
    row.add(UI::label("Набег у стены: " + who_, 22, WHITE)).set_name("wall_text");
    row.add(UI::yellow_button(
                "Смотреть", [this] { shell_.guide.look_at_wall(); }, 21))
        .set_name("wall_look");
}

void WallNotice::hide() {
    if (panel_) panel_->remove();
    panel_ = {};
}

void WallNotice::update() {
    constexpr double GRACE = 3, LEAVES = 0.4;
    if (!live()) return;
    // The army's window tells of the fight itself.
    Control* const window = shell_.windows.window();
    panel_->set_visible(!window || !window->find("wall_n"));
    const double now = shell_.game.sys_time();
    if (end_ && now >= *end_) end_fight();
    if (now < until_ + GRACE) return;
    fades_ = true;
    const auto fade = [&leaving = *panel_](double alpha) {
        leaving.item().set_tint(WHITE.with_alpha(static_cast<float>(alpha)));
    };
    panel_->animate(Animation().change(1, 0, LEAVES, fade).call([this] { hide(); }));
}

void WallNotice::end_fight() {
    end_.reset();
    panel_->find<Label>("wall_text")->set_text("Бой окончен: " + who_);
    if (Control* const button = panel_->find("wall_look")) button->remove();
    panel_->set_style(notice_style({0.12F, 0.1F, 0.16F, 0.95F}, "e9dcc0"));
}
