#include "game/city/hospital.h"

#include "base/format.h"
#include "base/text.h"
#include "content/resources.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/windows/city/sections.h"

namespace {

int whole(double troops) { return math::to_int(troops); }

/// The resource of which the player has the smallest part of what healing everybody takes; "" when all
/// suffice.
std::string short_of(const GameState& game) {
    std::string name;
    double least = 2;
    for (const auto& [res, cost] : rules::heal_cost(game, game.wounded)) {
        const double part = cost > 0 ? game.resources.get(res) / cost : least;
        if (part >= least) continue;
        least = part;
        name = text::lower(data().resources.resources[res].name);
    }
    return name;
}

void add_healing(Body& body, Column& card) {
    GameState& game = body.game;
    const Army part = rules::heal_part(game);
    const int healed = whole(army_size(part)), wounded = whole(army_size(game.wounded));
    const std::string lacking = healed < wounded ? short_of(game) : "";
    card.add(
        UI::label(text::filled("Цена лечения %d бойцов%s:", healed,
                               lacking.empty() ? "" : text::filled(" (на всех не хватает: %s)", lacking)),
                  22, UI::CREAM, true));
    card.add(UI::cost_row(rules::heal_cost(game, part.empty() ? game.wounded : part), game.resources));
    auto button = UI::gold_button(healed >= wounded
                                      ? "Лечить всех"
                                      : text::filled("Лечить %d из %d (на сколько хватает)", healed, wounded),
                                  [&game] { action::start_heal(game); });
    button->set_name("heal");
    if (part.empty()) UI::why(*button, "Не хватает ресурсов");
    card.add(std::move(button));
}

std::unique_ptr<Control> wounded_line(const GameState& game, Troop troop, double n) {
    return UI::hbox({UI::troop_icon(troop.type, 34),
                     UI::label(text::filled("%s, ярус %d: %d", data().troop_name(troop.type, game.race),
                                            troop.tier, whole(n)),
                               22)},
                    10);
}

}  // namespace

void section::hospital(Body& body, Column& column) {
    const GameState& game = body.game;
    const bool is_full = rules::hosp_full(game);
    auto card = UI::vbox({UI::title(text::filled("Раненые: %d из %d мест", whole(army_size(game.wounded)),
                                                 rules::hospital_capacity(game)),
                                    26, is_full ? UI::RED : UI::GOLD)},
                         10);
    if (is_full)
        card->add(UI::label(
            game.bw(
                "Госпиталь почти полон: тяжело раненые без места погибнут. Лечите или улучшите госпиталь."),
            22, UI::RED, true));
    card->add(
        UI::label("Легко раненые сами возвращаются в строй. Тяжело раненые при обороне города и в поле идут "
                  "сюда, пока есть место; в бою с гоблинами и нежитью никто не гибнет.",
                  21, UI::DIM, true));
    for (const auto& [troop, n] : game.wounded) card->add(wounded_line(game, troop, n));
    const int healing = whole(army_size(game.heal_queue.troops));
    if (healing == 0 && army_size(game.wounded) >= 1) add_healing(body, *card);
    column.add(UI::card(std::move(card)));
    if (healing > 0) timer(body, column, text::filled("Лечение: %d бойцов", healing), QueueKind::heal);
}
