#include "base/format.h"
#include "content/game.h"
#include "game/city/buildings.h"
#include "game/march/marches.h"
#include "kit/ui.h"
#include "screens/windows/city/sections.h"

void section::town_hall(Body& body, Column& column) {
    const GameState& game = body.game;
    const double kept =
        data().game.ai.protected_per_town_hall * rules::building_level(game, rules::TOWN_HALL);
    const std::string text = text::filled(
        "%s защищает от грабежа по %s каждого ресурса. Очередей стройки: %d. В отряде до %s бойцов.",
        data().building_name(rules::TOWN_HALL, game.race), text::fmt(kept), game.queues_max,
        text::fmt(rules::march_capacity(game)));
    column.add(UI::card(rule(body, text, 23, UI::CREAM)));
}
