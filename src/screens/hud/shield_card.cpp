#include "screens/hud/shield_card.h"

#include "base/format.h"
#include "game/city/buildings.h"
#include "kit/ui.h"

namespace {

/// The town hall under its dome.
std::unique_ptr<Control> picture(Race race) {
    constexpr double SIDE = 340, HALL = 300;
    auto made = UI::spacer(SIDE, SIDE);
    made->set_drawing([](Item& item, Vec2) {
        constexpr double PI = math::PI;
        item.draw_circle({170, 175}, 165, {0.5F, 0.85F, 1, 0.16F});
        item.draw_arc({170, 175}, 165, 0, math::TAU, 64, {0.65F, 0.92F, 1, 0.9F}, 5, true);
        item.draw_arc({130, 125}, 90, 1.1 * PI, 1.45 * PI, 16, WHITE.with_alpha(0.5F), 6, true);
    });
    made->add(UI::image(UI::building_tex(race, rules::TOWN_HALL), {HALL, HALL})).set_position({20, 30});
    return made;
}

std::unique_ptr<Control> soon(const char* text) {
    auto button = UI::button(std::string(text) + " · скоро", {}, 20, 260);
    button->set_enabled(false);
    return button;
}

}  // namespace

void shield_window(Body& body) {
    const GameState& game = body.game;
    body.set_title("Щит мира");
    auto texts = UI::vbox({}, 14);
    texts->add(UI::title(text::filled("Город под щитом ещё %s",
                                      text::fmt_time(static_cast<double>(game.shield_until - game.now()))),
                         30));
    texts->add(
        UI::label("Пока горит щит, ваш город нельзя атаковать и разведать: другие правители видят над ним "
                  "голубой купол.",
                  22, UI::CREAM, true));
    texts->add(
        UI::label("Щит новичка ставится на 3 суток. Он снимается сразу, если вы сами нападёте на город "
                  "другого игрока или разведаете его.",
                  22, UI::DIM, true));
    texts->add(UI::label("Гоблины, нежить и бегемоты на щит не смотрят — на них ходить можно.", 22, UI::GREEN,
                         true));
    texts->add(UI::title("Предметы щита", 26));
    texts->add(UI::hbox({soon("Щит мира · 8 ч"), soon("Щит мира · 24 ч")}, 14));
    body.add(UI::hbox({picture(game.race), UI::expand(std::move(texts))}, 24));
}
