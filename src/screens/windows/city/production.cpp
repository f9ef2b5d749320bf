#include "base/format.h"
#include "content/buildings.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/sections.h"

void section::production(Body& body, Column& column, BuildingId key) {
    GameState& game = body.game;
    const Resource res =
        data().building_level(key, rules::building_level(game, key))->produces.value_or(Resource::food);
    auto made = UI::label(
        [&game, key] {
            return text::filled("%s в час · накоплено %s из %s", text::fmt(rules::prod_rate(game, key)),
                                text::fmt(rules::stored(game, key)),
                                text::fmt(rules::prod_capacity(game, key)));
        },
        26);
    made->set_align(Align::FILL, Align::CENTER);
    const auto why_not = [](bool is_full) {
        return is_full ? "" : "Собирать пока нечего — накоплено меньше 1";
    };
    const auto can_collect = [&game](BuildingId from) { return rules::stored(game, from) >= 1; };
    auto collect = UI::why(UI::gold_button(
                               "Собрать", [&game, key] { action::collect(game, key); }, 26, 240),
                           [=] { return why_not(can_collect(key)); });
    collect->set_name("collect");
    auto from_all = UI::why(UI::button(
                                "Собрать со всех", [&game] { action::collect_all(game); }, 24, 240),
                            [=] { return why_not(std::ranges::any_of(rules::PROD, can_collect)); });
    column.add(UI::card(
        UI::vbox({UI::hbox({UI::image(UI::icon_tex(name_of(res), UI::LATER), {48, 48}), std::move(made)}, 12),
                  UI::bar([&game, key] {
                      return rules::stored(game, key) / std::max(1.0, rules::prod_capacity(game, key));
                  }),
                  UI::hbox({std::move(collect), std::move(from_all)}, 14)},
                 12)));
}
