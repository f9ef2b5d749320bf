/*
 * Scenes for what lies over the city: toasts, windows and popups, alone and on top of one another.
 * Each begins with `town`, which starts a lone player with the same buildings, then opens or shows
 * something and lets time pass, so that it stands on the screen when the scene's function returns.
 */
#include "base/format.h"
#include "kit/ui.h"
#include "screens/dev/scenes.h"
#include "screens/windows/city/list.h"

namespace {

using dev::Player;
using dev::Stage;

void long_window(Body& body) {
    body.set_title("Окно с очень длинным заголовком, который не помещается");
    for (int i = 0; i < 30; ++i)
        body.add(UI::card(UI::hbox({UI::label(text::filled("Строка %d", i)), UI::button("Выбрать", {})})));
    body.pin(UI::gold_button("Внизу", {}));
}
// Static, so it outlives the `open` call that is given it.
constexpr WindowKind LONG{"long", &long_window};

Player& town(Stage& stage) { return stage.alone({"race=humans", "blv=town_hall:5,farm:3,barracks:4"}); }

void ask(Player& player) {
    player.screen.parts().popup.show({.at = {800, 400},
                                      .head = "Улучшить «Госпиталь»?",
                                      .choices = {{"Улучшить", {}, "green"}, {"Отмена", {}}}});
    player.wait(0.1);
}

void tell(Player& player) {
    player.screen.parts().toasts.show("Готово: Ратуша, 6 ур.");
    player.screen.parts().toasts.show("Королевство «Тарвелия» · правителей на карте 1234 · вы — Правитель");
    player.wait(0.1);
}

}  // namespace

dev::Scenes dev::shell_scenes() {
    return {
        {"city", [](Stage& stage) { tell(town(stage)); }},
        {"building",
         [](Stage& stage) {
             Player& player = town(stage);
             player.windows().open(window::building, "farm");
             tell(player);
             // With the 0.1 s from `tell`, the window has had 0.6 s by the end.
             player.wait(0.5);
         }},
        {"long_window",
         [](Stage& stage) {
             Player& player = town(stage);
             player.windows().open(LONG);
             tell(player);
             player.wait(0.5);
         }},
        {"popup", [](Stage& stage) { ask(town(stage)); }},
        {"popup_over_window",
         [](Stage& stage) {
             Player& player = town(stage);
             player.windows().open(window::building, "farm");
             // The window gets its half second first, so the popup comes over one that is already
             // open.
             player.wait(0.5);
             ask(player);
         }},
    };
}
