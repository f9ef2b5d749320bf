/*
 * Shows what the watchtower tells the player: how early the alarm comes, how much it reveals, how
 * exact scouting is, and which enemies are on their way. Raids come from the player's own state
 * and hostile marches from the network's list of others. Since that list can change by itself, the
 * card compares it at short intervals with what it was built from and renews the window on a
 * difference.
 */
#include "base/format.h"
#include "content/buildings.h"
#include "game/city/buildings.h"
#include "game/defence/alarms.h"
#include "game/defence/scouting.h"
#include "game/defence/wall.h"
#include "kit/ui.h"
#include "net/net.h"
#include "screens/windows/city/sections.h"

namespace {

constexpr Colour DANGER = Colour::hex("ff9a8a");

// Indexed by rules::alert_intel, so the order is the order of its levels, which must stay within 0
// to 4.
constexpr std::array INTEL{"что к городу идёт отряд", "кто идёт", "кто идёт и сколько бойцов (примерно)",
                           "кто, сколько и какой герой", "точный состав отряда"};

/// Differ as soon as an army comes, goes or changes its way.
std::vector<std::int64_t> arrivals(const std::vector<const OtherMarch*>& marches) {
    std::vector<std::int64_t> seconds;
    for (const OtherMarch* const march : marches) seconds.push_back(march->arrive);
    return seconds;
}

/// Armies of computers, and then of players, that are on their way to the city. Answers whether there are
/// any.
bool add_threats(Body& body, Column& card) {
    const GameState& game = body.game;
    bool any = false;
    for (const IncomingRaid& raid : game.incoming) {
        // A raid whose time has come is no longer a threat on the way, and has nothing left to
        // count down.
        if (raid.arrive <= game.now()) continue;
        any = true;
        card.add(body.countdown(rules::threat(raid).text() + " · через ", static_cast<double>(raid.arrive),
                                22, DANGER));
    }
    const Net& net = body.shell.net;
    const auto hostile = rules::hostile_marches(game, net.others());
    for (const OtherMarch* const march : hostile)
        card.add(
            UI::label([&game, march = *march] { return rules::alarm_text(game, march); }, 22, DANGER, true));
    // They come and go without a change of the player's own state.
    card.every(0.5, [&body, &game, &net, seen = arrivals(hostile)] {
        if (arrivals(rules::hostile_marches(game, net.others())) != seen) body.renew();
    });
    // Marches are not counted in the flag, which stands for raids alone.
    return any || !hostile.empty();
}

}  // namespace

void section::watchtower(Body& body, Column& column) {
    const GameState& game = body.game;
    const BuildingId tower = "watchtower";
    const int level = rules::building_level(game, tower);
    auto card = UI::vbox(
        {UI::label(
             text::filled("Тревога за %s до прибытия врага · видно: %s", text::fmt_time(rules::alert_s(game)),
                          INTEL[static_cast<std::size_t>(rules::alert_intel(game))]),
             24, UI::GOLD, true),
         UI::label(text::filled("Ваша разведка: %s", rules::scout_acc(game) == 0
                                                         ? "точные числа"
                                                         : "числа примерные, ±5% (точные — с 5 ур.)"),
                   22, UI::CREAM, true)},
        10);
    // At the top level there is no next one, and the line is left out.
    if (const BuildingLevel* const next = data().building_level(tower, level + 1))
        card->add(UI::label(
            text::filled("На %d ур.: тревога за %s", level + 1, text::fmt_time(next->alert_s)), 22, UI::DIM));
    if (!add_threats(body, *card)) card->add(UI::label("Сейчас к городу никто не идёт.", 22, UI::GREEN));
    column.add(UI::card(std::move(card)));
}
