#include "base/format.h"
#include "content/buildings.h"
#include "game/city/buildings.h"
#include "game/defence/assault.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/shell/toasts.h"
#include "screens/shell/window_layer.h"
#include "screens/windows/city/sections.h"

namespace {

Task<> send_home(Shell& shell, Id uid, Id march) {
    const Reply answer = co_await shell.net.ask(request::reinf_home, uid, march);
    shell.toasts.show(answer.text);
}

std::unique_ptr<Control> guest(Shell& shell, const Reinforcement& ally) {
    std::unique_ptr<Control> face = UI::label("●", 40, UI::MANA);
    if (!ally.hero.empty()) face = UI::portrait(UI::face_tex(ally.hero.text()), 64);
    const std::string hero = ally.hero_name.empty() ? "" : " · " + ally.hero_name;
    auto words = UI::expand(
        UI::label(text::filled("%s · %s бойцов%s", ally.name, text::fmt(army_size(ally.troops)), hero), 22,
                  UI::CREAM, true));
    words->set_align(Align::FILL, Align::CENTER);
    auto home = UI::button("Отправить домой", [&shell, uid = ally.uid, march = ally.mid] {
        // The answer counts even when the player has closed the window.
        shell.windows.screen().tasks().add(send_home(shell, uid, march));
    });
    home->set_align(Align::FILL, Align::CENTER);
    return UI::card(UI::hbox({std::move(face), std::move(words), std::move(home)}, 14));
}

/// Asks the alliance for troops, in its chat.
void ask_for_help(Shell& shell) {
    const GameState& game = shell.game;
    const int free = std::max(0, rules::embassy_cap(game) - rules::reinf_total(game));
    const Vec2 home = game.home_pos();
    // The ruler's name comes last: it may hold a word that the people have another one for.
    const std::string sentence =
        game.bw("Прошу подкрепление в город %s (%d, %d): посольство примет ещё %s бойцов");
    const std::string text = text::filled(text::FromTable{sentence}, game.pname, math::to_int(home.x),
                                          math::to_int(home.y), text::fmt(free));
    if (shell.net.say(ChatRoom::alliance, text)) shell.toasts.show("Просьба ушла в чат альянса");
}

}  // namespace

void section::embassy(Body& body, Column& column) {
    const GameState& game = body.game;
    const BuildingId embassy = "embassy";
    const int level = rules::building_level(game, embassy);
    const int room = rules::embassy_cap(game), here = rules::reinf_total(game);
    auto card = UI::vbox(
        {UI::title(text::filled("Подкрепления союзников: %s из %s бойцов", text::fmt(here), text::fmt(room)),
                   26),
         UI::bar(here, std::max(1, room))},
        10);
    const BuildingLevel* const next = data().building_level(embassy, level + 1);
    if (level > 0 && next)
        card->add(UI::label(text::filled("На %d ур. — %s бойцов", level + 1, text::fmt(next->reinforce_cap)),
                            22, UI::DIM));
    if (game.reinf_in.empty())
        card->add(
            UI::label("Сейчас в городе нет союзников. Союзник шлёт отряд из своего окна: касание вашего "
                      "города на карте → «Подкрепление».",
                      22, UI::DIM, true));
    for (const Reinforcement& ally : game.reinf_in) card->add(guest(body.shell, ally));
    if (!game.is_offline() && !game.alliance.empty())
        card->add(UI::button("Просить подкрепление", [&shell = body.shell] { ask_for_help(shell); }));
    else if (level > 0)
        card->add(UI::label("Подкрепления — в королевстве онлайн, в альянсе.", 22, UI::DIM, true));
    column.add(UI::card(std::move(card)));
}
