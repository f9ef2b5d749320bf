#include "base/format.h"
#include "content/buildings.h"
#include "game/city/buildings.h"
#include "kit/ui.h"
#include "screens/windows/city/sections.h"

void section::market(Body& body, Column& column) {
    const GameState& game = body.game;
    const BuildingLevel* const level = data().building_level("market", rules::building_level(game, "market"));
    std::string text = game.bw("Постройте рынок, чтобы отправлять ресурсы союзникам повозкой.");
    if (level) {
        const int tenths = math::to_int(math::round(level->tax * 1000));
        text = text::filled("Налог %d,%d%% · в сутки отправить и принять до %s", tenths / 10, tenths % 10,
                            text::fmt(level->daily_limit));
    }
    column.add(UI::card(UI::label(text, 24, UI::CREAM, true)));
}
