#include "base/format.h"
#include "game/actions.h"
#include "game/city/buildings.h"
#include "kit/ui.h"
#include "screens/windows/list.h"

namespace {

void add_upgrade(Body& body, BuildingId key) {
    GameState& game = body.game;
    const int next = rules::building_level(game, key) + 1;
    if (!data().building_level(key, next)) return;
    body.add(UI::cost_row([&game, key] { return rules::build_cost(game, key); }, game.resources));
    body.add(UI::label([&game, key] {
        return text::filled("Время: %s", text::fmt_time(static_cast<double>(rules::build_time(game, key))));
    }));
    body.add(UI::why(UI::gold_button(next > 1 ? "Улучшить" : "Построить",
                                     [&game, key] { action::start_upgrade(game, key); }),
                     [&game, key] { return rules::upgrade_block(game, key); }))
        .set_name("upgrade");
}

}  // namespace

void building_window(Body& body, BuildingId key) {
    const GameState& game = body.game;
    body.set_title(data().building_name(key, game.race));
    body.add(UI::label(text::filled("Уровень %d", rules::building_level(game, key)), 24, UI::GOLD));
    body.add(UI::label(game.bw(data().buildings.at(key).role), 20, UI::DIM, true));
    if (const BuildEntry* const work = rules::building_queue_entry(game, key))
        body.add(body.countdown("Строится: ", static_cast<double>(work->end)));
    else
        add_upgrade(body, key);
}
