/*
 * Builds the card with the chances of the chest chosen in SummonChoice: rates in two columns, then
 * the guarantees, a note on repeated heroes and a way back. Texts and numbers come from odds and
 * the rules at each filling, so the card holds no state; the way back works through the shared
 * choice.
 */
#include "base/format.h"
#include "game/heroes/heroes.h"
#include "kit/ui.h"
#include "screens/windows/heroes/emblems.h"
#include "screens/windows/heroes/hero_texts.h"
#include "screens/windows/heroes/odds.h"
#include "screens/windows/heroes/summon_views.h"

namespace {

std::unique_ptr<Control> rate_line(const Chance& chance) {
    const bool is_hero = chance.give.kind == Give::Kind::hero;
    return UI::expand(
        UI::hbox({UI::expand(UI::label(odds::give_text(chance.give), 21,
                                       is_hero ? colour_of(chance.give.rarity) : UI::CREAM, true)),
                  UI::label(hero_texts::number(chance.percent) + " %", 21, UI::GOLD)}));
}

}  // namespace

std::unique_ptr<Control> odds_card(Body& body, SummonChoice& choice) {
    const bool is_silver = choice.chest == Chest::silver;
    auto column = UI::vbox(
        {UI::title(std::string("Шансы · ") + (is_silver ? "серебряный сундук" : "золотой сундук"), 28)}, 10);
    Grid& rates = column->add<Grid>(2, Vec2{60, 8});
    for (const Chance& chance : odds::rates(choice.chest)) rates.add(rate_line(chance));
    // The first guarantee is rare for silver and epic for gold, and each later one is legendary.
    // This relies on the order in which odds::guarantees gives its lines.
    Rarity colour = is_silver ? Rarity::rare : Rarity::epic;
    for (const std::string& line : odds::guarantees(choice.chest)) {
        column->add(UI::label(line, 20, colour_of(colour), true));
        colour = Rarity::legendary;
    }
    column->add(
        UI::label(text::filled("Герой внутри редкости — равные доли среди героев твоего народа, ещё не "
                               "открытый — вдвое чаще. Повтор — %d знаков.",
                               rules::hero_dup_shards()),
                  20, UI::DIM, true));
    // The flag is cleared before the renewal, so that the new filling sees it. Body and choice are
    // held by reference and must outlive the button.
    Button& back = column->add(UI::button("Назад", [&body, &choice] {
        choice.odds = false;
        body.renew();
    }));
    back.set_min_size({220, 56});
    back.set_align(Align::BEGIN, Align::BEGIN);
    auto card = UI::card(std::move(column));
    card->set_name("SummonOdds");
    return card;
}
