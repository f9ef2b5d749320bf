#include "base/format.h"
#include "content/game.h"
#include "content/troops.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/sections.h"
#include "screens/windows/city/troop_texts.h"

namespace {

constexpr std::array NUMERALS{"I", "II", "III"};

/// What the player chose last for a type. It outlives the window.
struct Pick {
    int tier = 0, n = 0;
};

Pick& pick_of(Body& body, TroopType type) {
    constexpr int FIRST = 100;
    const GameState& game = body.game;
    Pick& pick = body.remember<Pick>("training of " + std::string(name_of(type)));
    const int most = std::max(1, rules::train_batch_max(game, type));
    const std::vector<int> open = rules::tiers_available(game, type);
    if (std::ranges::count(open, pick.tier) == 0) pick.tier = open.back();
    pick.n = pick.n == 0 ? std::min(most, FIRST) : math::clamp(pick.n, 1, most);
    return pick;
}

std::unique_ptr<Control> tier_row(Body& body, TroopType type, Pick& pick) {
    const GameState& game = body.game;
    auto row = UI::hbox({}, 8);
    for (int tier = 1; tier <= TIERS; ++tier) {
        auto button = UI::button(
            NUMERALS[static_cast<std::size_t>(tier - 1)],
            [&body, &pick, tier] {
                pick.tier = tier;
                body.renew();
            },
            24, 72);
        if (tier == pick.tier) UI::style_button(*button, "gold");
        UI::why(*button, rules::tier_block(game, type, tier));
        row->add(std::move(button));
    }
    row->add(UI::label(text::filled("ярус · в городе %s", text::fmt(game.troops.get({type, pick.tier}))), 20,
                       UI::DIM));
    return row;
}

std::unique_ptr<Control> values_row(TroopType type, int tier) {
    const TroopUnit& unit = data().troops.units[type];
    const TroopTier& values = data().troop_tier(type, tier);
    auto row = UI::hbox({}, 30);
    for (const auto& [caption, value] : {std::pair{"Атака", values.atk},
                                         {"Защита", values.def},
                                         {"Здоровье", values.hp},
                                         {"Скорость", unit.speed},
                                         {"Груз", unit.load}})
        row->add(UI::vbox({UI::label(caption, 21, UI::DIM), UI::label(troops::tenth(value), 24)}, 0));
    return row;
}

std::unique_ptr<Control> count_row(const GameState& game, TroopType type, Pick& pick) {
    const int most = std::max(1, rules::train_batch_max(game, type));
    auto slider = UI::expand(UI::slider(pick.n, 1, most));
    slider->set_align(Align::FILL, Align::CENTER);
    const auto step = [&pick, &shown = *slider, most](int direction) {
        const int by = std::max(1, math::to_int(math::round(most / 10.0)));
        pick.n = math::clamp(pick.n + direction * by, 1, most);
        shown.set_value(pick.n);
    };
    auto count = UI::label([&pick] { return text::filled("× %d", pick.n); }, 28, UI::GOLD);
    count->set_min_size({96, 0});
    return UI::hbox({UI::button(
                         "−", [step] { step(-1); }, 28, 64),
                     std::move(slider),
                     UI::button(
                         "+", [step] { step(1); }, 28, 64),
                     std::move(count)},
                    12);
}

std::unique_ptr<Control> price_row(const GameState& game, TroopType type, const Pick& pick) {
    auto time = UI::label([&game, &pick, type] {
        return "⏱ " + text::fmt_time(static_cast<double>(rules::train_time(game, type, pick.tier, pick.n)));
    });
    return UI::hbox(
        {UI::cost_row([&game, &pick, type] { return rules::train_cost(game, type, pick.tier, pick.n); },
                      game.resources),
         std::move(time)},
        20);
}

std::unique_ptr<Button> train_button(Body& body, TroopType type, const Pick& pick) {
    GameState& game = body.game;
    const auto refusal = [&game, &pick, type] { return rules::train_block(game, type, pick.tier, pick.n); };
    auto button = UI::gold_button("", [&body, &game, &pick, type] {
        if (action::start_train(game, type, pick.tier, pick.n)) body.shell.toasts.show("Обучение началось");
    });
    button->set_name("train");
    return UI::why(UI::titled(std::move(button),
                              [refusal] {
                                  const std::string why = refusal();
                                  return why.empty() ? "Обучить" : why;
                              }),
                   refusal);
}

/// The soldier, with his name below.
std::unique_ptr<Control> portrait(const GameState& game, TroopType type, bool is_open) {
    constexpr Vec2 SIZE{210, 190};
    auto name = UI::label(data().troop_name(type, game.race), 22, UI::GOLD, true);
    name->set_text_align(Align::CENTER, Align::BEGIN);
    auto column =
        UI::vbox({UI::shining(UI::unit_tex(game.race, type, UI::LATER), SIZE, is_open), std::move(name)}, 4);
    column->set_min_size({SIZE.x, 0});
    column->expand_width(0);
    return column;
}

std::unique_ptr<Control> controls(Body& body, TroopType type) {
    const GameState& game = body.game;
    Pick& pick = pick_of(body, type);
    return UI::vbox({tier_row(body, type, pick), values_row(type, pick.tier),
                     UI::label(troops::counter_text(type), 21, UI::DIM, true), count_row(game, type, pick),
                     price_row(game, type, pick), train_button(body, type, pick)},
                    10);
}

}  // namespace

void section::training(Body& body, Column& column, BuildingId building, TroopType type) {
    const GameState& game = body.game;
    if (const TrainEntry* const entry = rules::train_entry(game, building)) {
        if (entry->key.type != type) return;
        const std::string& name = data().troop_name(type, game.race);
        return timer(body, column, text::filled("Обучение: %s × %d", name, entry->count), QueueKind::train,
                     building);
    }
    const bool is_open = !rules::tiers_available(game, type).empty();
    auto row = UI::hbox({portrait(game, type, is_open)}, 22);
    if (is_open)
        row->add(UI::expand(controls(body, type)));
    else
        row->add(UI::expand(UI::label(
            game.bw(text::filled("Осадные откроются на ратуше %d", data().game.siege_unlock_town_hall)), 24,
            UI::RED, true)));
    column.add(UI::card(std::move(row)));
}
