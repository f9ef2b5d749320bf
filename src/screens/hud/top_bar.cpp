#include "screens/hud/top_bar.h"

#include "base/format.h"
#include "game/state.h"
#include "kit/sound.h"
#include "kit/ui.h"
#include "screens/hud/numbers.h"
#include "screens/hud/plaque.h"
#include "screens/shell/safe_area.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/list.h"
#include "screens/windows/heroes/list.h"

TopBar::TopBar(Control& root, Shell& shell)
    : shell_(shell),
      sound_(&add_button(root, "snd_btn", {336, 18}, 64, [this] { switch_sound(); })),
      gems_(&add_button(root, "gems_btn", {480, 18}, 150,
                        [&shell] { shell.windows.open(window::shop, ShopTab::shop); })),
      bag_(&add_button(root, "items_btn", {640, 18}, 136, [&shell] { shell.windows.open(window::items); })) {
    add_button(root, "settings_btn", {408, 18}, 64, [&shell] {
        shell.windows.open(window::settings);
    }).set_text("⚙");
    gems_->set_icon(UI::icon_tex("gems"), {34, 34});
    add_resources(root);
}

Button& TopBar::add_button(Control& root, std::string name, Vec2 at, double width, Callback<void()> action) {
    Button& button = root.add(UI::button("", std::move(action), 22, width));
    button.set_name(std::move(name));
    button.set_min_size({width, 50});
    button.set_max_width(width);
    button.set_position(at);
    button.set_halo(true);
    return button;
}

void TopBar::add_resources(Control& root) {
    constexpr double FROM_RIGHT = 20, FROM_TOP = 10;
    Row& row = root.add<Row>(safe_area::WIDE_GAP);
    row.set_name("res_row");
    row.place(Control::TOP_RIGHT, {-FROM_RIGHT, FROM_TOP, -FROM_RIGHT, FROM_TOP});
    row.set_growth(Align::END, Align::BEGIN);
    for (const Resource resource : RES_KEYS) {
        auto amount = hud_number(22, resource == Resource::mana ? UI::MANA : WHITE);
        amounts_[resource] = amount.get();
        row.add(hud_plaque(
            UI::hbox({UI::image(UI::icon_tex(name_of(resource)), {42, 42}), std::move(amount)}, 4), 150));
    }
}

void TopBar::refresh(const HudView& shown) {
    int speedups = 0;
    for (const auto& [size, count] : shell_.game.speedups) speedups += count;
    sound_->set_text(shell_.sound.muted() ? "×♪" : "♪");
    gems_->set_text(text::fmt(shell_.game.gems) + "  +");
    bag_->set_text(text::filled("Сумка · %d", speedups));
    for (const Resource resource : RES_KEYS)
        amounts_[resource]->set_text(hud_num(shown.resources.get(resource)));
}

void TopBar::switch_sound() {
    shell_.sound.set_muted(!shell_.sound.muted());
    shell_.toasts.show(shell_.sound.muted() ? "Звук выключен — ♪ включит снова" : "Звук включён");
    sound_->set_text(shell_.sound.muted() ? "×♪" : "♪");
}
