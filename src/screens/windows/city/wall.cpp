/*
 * Shows the state of the city wall: its strength, what a fall would bring, how it mends or burns,
 * and what it gives to the garrison. The stored wall state is turned into a WallView for the
 * current moment, and the text functions read from that view. Labels and the bar's fill make a
 * fresh view in their callbacks, while colours and the presence of the extinguish button are
 * settled when the section is built. The section therefore asks to be renewed when the fire is due
 * to end.
 */
#include "game/defence/wall.h"

#include "base/format.h"
#include "content/game.h"
#include "game/city/buildings.h"
#include "game/city/resources.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/windows/city/sections.h"

namespace {

const WallRules& cfg() { return data().game.wall; }

WallView view_of(const GameState& game) {
    // Worked out from the stored state and the clock, so two calls at different moments may differ
    // though game.wall_s has not changed.
    return rules::wall_view(game.wall_s, rules::wall_max(game), game.sys_time());
}

std::string head_text(const WallView& wall) {
    const std::string strength =
        text::filled("Прочность %s / %s", text::fmt(wall.durability), text::fmt(wall.max));
    return wall.burning() ? strength + text::filled(" · горит · ещё %s", mmss(wall.burns_for)) : strength;
}

/// What happens when nothing is left of it, and whether this fire will get there.
std::string fall_text(const GameState& game, const WallView& wall) {
    std::string text = game.is_offline()
                           ? "Если прочность упадёт до 0 — стена рухнет и начнёт чиниться с нуля."
                           : "Если прочность упадёт до 0 — город перенесут в другое место королевства.";
    // Seconds until nothing is left: strength 500 at a loss of 100 a minute gives 500 / 100 * 60 =
    // 300. The floor of 1 keeps the division from a zero rate.
    const double left = wall.durability / std::max(1.0, rules::wall_burn_min(wall.max)) * 60;
    // The forecast is added only if the wall would run out before the fire does. With 300 seconds
    // left and a fire of 200 the wall outlasts it.
    if (wall.burning() && left < wall.burns_for)
        text += text::filled(" С этим пожаром до нуля ≈\u00a0%s.", mmss(left));
    return text;
}

std::string note_text(const GameState& game, const WallView& wall) {
    // The order of the checks picks one of three notes: whole, mending, burning. The burning text
    // at the end relies on both earlier cases having returned.
    if (wall.full())
        return "Стена целая. Проигранная оборона сбивает прочность и поджигает город на 30 мин; у нуля город "
               "переезжает на новое место.";
    if (!wall.burning())
        return text::filled("Стена чинится сама: +%s в минуту, через 10 мин после пожара или удара.",
                            text::fmt(wall.max * cfg().regen_share));
    std::string text = text::filled(
        "Город горит: −%s в минуту. Потушить — пожар сразу кончится, прочность не "
        "вернётся, починка через 10 мин. Самоцветов: %d.",
        text::fmt(rules::wall_burn_min(wall.max)), game.gems);
    // When gems are short, the button already says so in its caption, so the reason is added just
    // for other obstacles.
    if (const std::string why = rules::extinguish_block(game);
        !why.empty() && game.gems >= cfg().extinguish_gems)
        text += "  " + why;
    return text;
}

Colour colour_of(const WallView& wall) {
    // The floor of 1 guards against a zero maximum. The limits belong to the better colour: 0.6 is
    // still green and 0.3 still yellow.
    const double share = wall.durability / std::max(1.0, wall.max);
    if (share >= 0.6) return Colour::hex("6fbf4a");
    return share >= 0.3 ? Colour::hex("e0c040") : Colour::hex("d0503a");
}

std::unique_ptr<Button> extinguish_button(Body& body) {
    const GameState& game = body.game;
    Guide& guide = body.shell.guide;
    auto button = UI::gold_button("", [&guide] { guide.extinguish(); });
    button->set_name("extinguish");
    return UI::why(
        UI::titled(std::move(button),
                   [&game] {
                       const int price = cfg().extinguish_gems;
                       return game.gems < price ? text::filled("Нужно %d самоцветов", price)
                                                : text::filled("Потушить · %d самоцветов", price);
                   }),
        [&game, &guide] { return guide.extinguishes() ? "Тушим…" : rules::extinguish_block(game); });
}

std::string defence_text(const GameState& game) {
    const auto percent = [](double share) { return math::to_int(math::round(share * 100)); };
    // The race bonus multiplies what the levels give: 0.02 a level at level 10 with a bonus of 0.1
    // makes 0.2 * 1.1 = 0.22, shown as 22%. The race's bonus to city defence is a separate figure
    // and is not added in.
    const double walls = data().game.wall_def_per_level * rules::building_level(game, rules::WALL) *
                         (1 + rules::race_bonus(game, Bonus::wall_hp));
    const double race = rules::race_bonus(game, Bonus::city_def);
    return text::filled("Гарнизон в городе получает +%d%% защиты от стен%s.", percent(walls),
                        race > 0 ? text::filled(" и ещё +%d%% от расы", percent(race)) : "");
}

}  // namespace

void section::wall(Body& body, Column& column) {
    const GameState& game = body.game;
    const WallView wall = view_of(game);
    // The red heading, the bar's colour and the button come from the view taken above and would
    // outlast the fire without a renewal.
    body.renew_at(static_cast<double>(game.wall_s.burns_until));
    auto card = UI::vbox(
        {UI::label([&game] { return head_text(view_of(game)); }, 26, wall.burning() ? UI::RED : UI::GOLD),
         UI::bar(
             [&game] {
                 const WallView now = view_of(game);
                 return now.durability / std::max(1.0, now.max);
             },
             300, 28, colour_of(wall)),
         UI::label([&game] { return fall_text(game, view_of(game)); }, 22, UI::DIM, true),
         UI::label([&game] { return note_text(game, view_of(game)); }, 22, UI::CREAM, true)},
        10);
    // Added on the state at build time; a wall that is not burning gets no button at all.
    if (wall.burning()) card->add(extinguish_button(body));
    column.add(UI::card(std::move(card)));
    column.add(UI::card(UI::label(defence_text(game), 22, UI::CREAM, true)));
}
