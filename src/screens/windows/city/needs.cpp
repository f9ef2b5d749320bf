#include "screens/windows/city/needs.h"

#include "base/format.h"
#include "game/city/buildings.h"
#include "kit/ui.h"
#include "screens/windows/city/list.h"

namespace {

using Needs = std::vector<Requirement>;

bool has(const Needs& needs, const Requirement& wanted) {
    return std::ranges::any_of(needs, [&wanted](const Requirement& need) {
        return need.key == wanted.key && need.level == wanted.level;
    });
}

/// Stays where it is once there is nowhere left to go.
std::unique_ptr<Button> way_to(Body& body, BuildingId key, bool is_met) {
    auto button = UI::button(
        "Перейти", [&windows = body.shell.windows, key] { windows.open(window::building, key); }, 20, 150);
    button->set_align(Align::BEGIN, Align::CENTER);
    if (is_met) {
        button->set_enabled(false);
        button->set_input(Control::Input::IGNORE);
        button->item().set_tint(CLEAR);
    }
    return button;
}

/// What else stops the next level, when no building does.
void add_refusal(Column& column, const GameState& game, BuildingId key, double size) {
    if (const std::string why = rules::upgrade_block(game, key); !why.empty())
        column.add(UI::label(why, size, UI::RED, true));
}

}  // namespace

std::string needs::text(const GameState& game, const Requirement& need, bool is_met, bool is_new) {
    const std::string& name = data().building_name(need.key, game.race);
    const bool is_hall = need.key == rules::TOWN_HALL;
    if (is_met)
        return is_hall ? game.bw(text::filled("✔ Ратуша %d", need.level))
                       : text::filled("✔ %s %d", name, need.level);
    if (!is_hall) return text::filled("Нужно: %s %d", name, need.level);
    return game.bw(is_new ? text::filled("Откроется на ратуше %d", need.level)
                          : text::filled("Сначала ратуша %d", need.level));
}

void needs::add_short(Column& column, const GameState& game, BuildingId key) {
    constexpr double SIZE = 20;
    const Needs missing = rules::missing_requirements(game, key);
    for (const Requirement& need : missing)
        column.add(
            UI::label(text(game, need, false, rules::building_level(game, key) == 0), SIZE, UI::RED, true));
    if (missing.empty()) add_refusal(column, game, key, SIZE);
}

void needs::add(Body& body, Column& column, BuildingId key) {
    constexpr double SIZE = 23;
    const GameState& game = body.game;
    const int level = rules::building_level(game, key);
    const Needs missing = rules::missing_requirements(game, key);
    auto& seen = body.keep<Needs>("needs of level " + std::to_string(level + 1));
    std::ranges::copy_if(missing, std::back_inserter(seen),
                         [&seen](const Requirement& need) { return !has(seen, need); });
    for (const Requirement& need : seen) {
        const bool is_met = !has(missing, need);
        auto words = UI::label(text(game, need, is_met, level == 0), SIZE, is_met ? UI::GREEN : UI::RED);
        words->set_align(Align::FILL, Align::CENTER);
        column.add(UI::hbox({std::move(words), way_to(body, need.key, is_met)}, 16));
    }
    if (missing.empty()) add_refusal(column, game, key, SIZE);
}
