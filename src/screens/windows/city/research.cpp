#include "content/research.h"

#include "base/format.h"
#include "base/text.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/sections.h"

namespace {

std::string_view icon_of(Bonus effect) {
    constexpr std::pair<Bonus, std::string_view> ICONS[] = {
        {Bonus::food_prod, "food"}, {Bonus::wood_prod, "wood"},     {Bonus::stone_prod, "stone"},
        {Bonus::gold_prod, "gold"}, {Bonus::gather, "chest"},       {Bonus::all_atk, "infantry"},
        {Bonus::all_def, "siege"},  {Bonus::train_speed, "archer"}, {Bonus::march_speed, "cavalry"},
        {Bonus::hospital, "mage"},  {Bonus::tier, "flying"},
    };
    for (const auto& [known, icon] : ICONS)
        if (known == effect) return icon;
    return "speedup";
}

std::string effect_text(const ResearchItem& item, int level) {
    const auto with = [&item](double share) {
        return text::join(text::split(item.text, "{v}"), text::fmt(share * 100));
    };
    if (item.effect == Bonus::tier) return item.text;
    const std::string each = with(item.per_level) + " за уровень";
    return level > 0 ? text::filled("Сейчас: %s · %s", with(item.per_level * level), each) : each;
}

std::unique_ptr<Control> next_level(Body& body, const ResearchItem& item) {
    GameState& game = body.game;
    const ResearchId id = item.id;
    const std::string refusal = rules::research_block(game, id);
    auto study = UI::button(
        "Изучить",
        [&body, &game, id] {
            if (action::start_research(game, id)) body.shell.toasts.show("Исследование началось");
        },
        24, 180);
    study->set_name("study_" + std::string(id.text()));
    UI::why(*study, refusal);
    if (refusal.empty()) UI::style_button(*study, "green");
    const bool is_said_above = refusal == game.bw(rules::ACAD_BUSY);
    return UI::hbox(
        {UI::cost_row(rules::research_cost(game, id), game.resources, 22),
         UI::label("⏱ " + text::fmt_time(static_cast<double>(rules::research_time(game, id))), 22),
         UI::expand(UI::label(is_said_above ? "" : refusal, 21, UI::RED, true)), std::move(study)},
        14);
}

std::unique_ptr<Control> research_card(Body& body, const ResearchItem& item) {
    const int level = rules::research_level(body.game, item.id);
    auto words = UI::vbox({UI::label(text::filled("%s · %d из %d", item.name, level, item.max), 24),
                           UI::label(effect_text(item, level), 20, level > 0 ? UI::GREEN : UI::DIM, true)},
                          6);
    if (level < item.max) words->add(next_level(body, item));
    return UI::card(UI::hbox(
        {UI::medal(UI::icon_tex(icon_of(item.effect), UI::LATER), level > 0), UI::expand(std::move(words))},
        16));
}

}  // namespace

void section::research(Body& body, Column& column) {
    const ResearchEntry& running = body.game.research_queue;
    const auto& all = data().research.list;
    if (!running.empty())
        timer(body, column, text::filled("Исследование: %s, %d ур.", all.at(running.id).name, running.level),
              QueueKind::research);
    for (const auto& [branch, heading] :
         {std::pair{ResearchBranch::economy, "Экономика"}, {ResearchBranch::war, "Война"}}) {
        column.add(UI::title(heading, 26));
        for (const ResearchItem& item : all)
            if (item.branch == branch) column.add(research_card(body, item));
    }
}
