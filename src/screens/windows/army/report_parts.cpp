#include "base/format.h"
#include "base/text.h"
#include "content/heroes.h"
#include "content/resources.h"
#include "kit/ui.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_page.h"

namespace {

std::unique_ptr<Control> loot_card(const Texture& icon, const std::string& amount, const std::string& caption,
                                   const Colour& colour) {
    constexpr double ICON = 70;
    auto picture = UI::image(icon, {ICON, ICON});
    picture->set_align(Align::CENTER, Align::BEGIN);
    auto column =
        UI::vbox({std::move(picture), UI::label(amount, 24, colour), UI::label(caption, 18, UI::DIM)}, 2);
    for (const auto& child : column->children())
        if (auto* const label = dynamic_cast<Label*>(child.get()))
            label->set_text_align(Align::CENTER, Align::BEGIN);
    column->set_min_size({130, 0});
    return UI::card(std::move(column));
}

// Commanders.

std::string enemy_face(const Report& report) {
    const std::string name = text::lower(report.target);
    const auto tells_of = [&](std::string_view word) { return name.find(word) != std::string::npos; };
    switch (report.battle->enemy.kind) {
        case ObjectKind::boss:
            for (const auto& [key, word] :
                 {std::pair{"troll", "тролль"}, std::pair{"golem", "голем"}, std::pair{"dragon", "дракон"}})
                if (report.battle->enemy.sub == Id(key) || tells_of(word)) return key;
            return "goblin";
        case ObjectKind::camp:
        case ObjectKind::roam:
            return is_undead(report.target) ? "undead" : tells_of("налёт") ? "raider" : "goblin";
        case ObjectKind::ai:
            return "raider";
        default:
            return "goblin";
    }
}

std::unique_ptr<Control> face_row(const Texture& face, int level, std::string name, std::string below) {
    constexpr double PORTRAIT = 96;
    auto words = UI::vbox({UI::label(std::move(name), 22, WHITE, true)}, 2);
    if (!below.empty()) words->add(UI::label(std::move(below), 18, UI::DIM, true));
    words->set_align(Align::FILL, Align::CENTER);
    return UI::hbox({UI::portrait(face, PORTRAIT, level), UI::expand(std::move(words))}, 12);
}

std::unique_ptr<Control> commanders(const Report& report, bool is_own, const char* caption,
                                    const Colour& tint) {
    const BattleReport& battle = *report.battle;
    const std::vector<CommanderRow>& heroes = is_own ? battle.commanders_me : battle.commanders_enemy;
    auto column = UI::vbox({UI::label(caption, 20, tint)}, 6);
    for (const CommanderRow& hero : heroes)
        column->add(face_row(UI::face_tex(hero.id.text()), std::max(hero.level, hero.level_to), hero.name,
                             (hero.second ? "второй герой · " : "") + report_text::commander_level(hero)));
    if (heroes.empty() && is_own)
        column->add(face_row(UI::tex("assets/sprites/ui/m_army.png"), 0, "Без героя", ""));
    if (heroes.empty() && !is_own) {
        const EnemyInfo& enemy = battle.enemy;
        column->add(
            face_row(UI::face_tex(enemy_face(report)), enemy.level,
                     enemy.commander.empty() ? enemy.name : enemy.commander,
                     enemy.name + (enemy.level > 0 ? text::filled(" · уровень %d", enemy.level) : "")));
    }
    const Colour back{tint.r * 0.15F, tint.g * 0.15F, tint.b * 0.2F + 0.05F, 0.92F};
    return UI::expand(UI::card(std::move(column), back, tint));
}

}  // namespace

std::unique_ptr<Control> sides_row(const Report& report) {
    const bool defence = report.side == ReportSide::defense;
    auto versus = UI::title("VS", 30);
    versus->set_align(Align::FILL, Align::CENTER);
    auto row =
        UI::hbox({commanders(report, true, defence ? "Гарнизон города" : "Ваш отряд", Colour::hex("6fa8ff")),
                  std::move(versus), commanders(report, false, "Противник", Colour::hex("ff6a5a"))},
                 14);
    row->set_name("sides_row");
    return row;
}

std::unique_ptr<Control> loot_row(const Report& report, bool with_loot) {
    const bool was_taken = report.side == ReportSide::defense;
    auto row = std::make_unique<Flow>(Vec2{12, 10});
    if (with_loot)
        for (const auto& [res, amount] : report.loot)
            row->add(loot_card(UI::icon_tex(name_of(res)), text::fmt(amount),
                               data().resources.resources[res].name, was_taken ? UI::RED : UI::GREEN));
    if (report.exp > 0)
        row->add(loot_card(UI::tex("assets/sprites/ui/m_heroes.png"), "+" + text::fmt(report.exp),
                           "опыт героя", UI::GREEN));
    return row;
}

std::unique_ptr<Control> rally_table(const BattleReport& battle) {
    const bool has_medals =
        std::ranges::any_of(battle.rally_table, [](const RallyRow& row) { return row.medals > 0; });
    const auto number = [](const char* heading) { return TextTable::Column{heading, 0, Align::END}; };
    std::vector<TextTable::Column> columns{{"Участник", 220}, number("Бойцов"), number("Доля"),
                                           number("Потери"),  number("Добыча"), number("Опыт")};
    if (has_medals) columns.push_back(number("Медали"));
    auto table = std::make_unique<TextTable>(std::move(columns), 20);
    for (std::size_t i = 0; i < battle.rally_table.size(); ++i) {
        const RallyRow& row = battle.rally_table[i];
        std::vector<TextTable::Cell> cells{{row.name},
                                           {text::fmt(row.n0)},
                                           {text::filled("%d %%", row.share)},
                                           {text::fmt(row.lost)},
                                           {row.loot > 0 ? text::fmt(row.loot) : "—"},
                                           {"+" + text::fmt(row.exp)}};
        if (has_medals) cells.push_back({std::to_string(row.medals)});
        for (TextTable::Cell& cell : cells)
            cell.colour = static_cast<int>(i) == battle.rally_me ? UI::GOLD : UI::CREAM;
        table->add_line(std::move(cells));
    }
    return UI::card(UI::vbox({UI::title("Участники сбора", 24), std::move(table)}),
                    {0.08F, 0.14F, 0.3F, 0.92F}, Colour::hex("6fa8ff"));
}
