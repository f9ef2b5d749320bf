#include "base/format.h"
#include "content/troops.h"
#include "kit/ui.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_page.h"

// The details of a battle, for those who want to know.

namespace {

/// How many stand, were hurt and died, out of all.
struct Share {
    int all = 0, left = 0, wounded = 0, dead = 0;
};

void draw_loss_bar(Item& item, const Rect& area, const Share& share) {
    constexpr double WIDTH = 240, HEIGHT = 16, EDGE = 5;
    const Rect strip =
        Rect::sized(area.left, area.center().y - HEIGHT / 2, std::min(WIDTH, area.width()), HEIGHT);
    item.draw_rect(strip.grown(2), {0.04F, 0.05F, 0.08F, 1});
    double x = strip.left;
    for (const auto& [part, colour] :
         {std::pair(share.left, "4fc85a"), {share.wounded, "f0c040"}, {share.dead, "e0483a"}}) {
        const double width =
            std::min(strip.width() * math::clamp(static_cast<double>(part) / std::max(1, share.all), 0, 1),
                     strip.right - x);
        if (width <= 0.5) continue;
        const Colour fill = Colour::hex(colour);
        item.draw_rect(Rect::sized(x, strip.top, width, HEIGHT), fill);
        item.draw_rect(Rect::sized(x, strip.top, width, EDGE), fill.lightened(0.3F));
        x += width;
    }
}

std::unique_ptr<TextTable> troop_table(bool is_new) {
    const auto number = [](const char* heading) { return TextTable::Column{heading, 0, Align::END}; };
    std::vector<TextTable::Column> columns{{"", 48}, {"Род войск", 200}, number("Было")};
    if (is_new) columns.push_back(number("Легко ранены"));
    columns.push_back(number(is_new ? "Тяжело ранены" : "Раненые"));
    for (const char* const heading : {"Погибли", "Осталось"}) columns.push_back(number(heading));
    columns.push_back({"Потери", 240});
    return std::make_unique<TextTable>(std::move(columns), 20, 52);
}

void add_counts(std::vector<TextTable::Cell>& cells, const TroopRow& row, bool is_new) {
    const int left = row.left + (is_new ? row.light : 0);
    cells.push_back({text::fmt(row.initial)});
    if (is_new) cells.push_back({text::fmt(row.light), report_text::LIGHT});
    cells.push_back({text::fmt(row.wounded), Colour::hex("f0c040")});
    cells.push_back({text::fmt(row.dead), UI::RED});
    cells.push_back({text::fmt(left), UI::GREEN});
    cells.push_back({.drawing = [share = Share{row.initial, left, row.wounded, row.dead}](
                                    Item& item, const Rect& area) { draw_loss_bar(item, area, share); }});
}

TextTable::Cell picture_cell(const Texture& picture) {
    return {.drawing = [picture](Item& item, const Rect& area) {
        constexpr double SIZE = 48;
        item.draw_texture_rect(picture, Rect::sized(area.left, area.center().y - SIZE / 2, SIZE, SIZE));
    }};
}

std::unique_ptr<Control> course_table(const Replay& replay) {
    auto table = std::make_unique<TextTable>(std::vector<TextTable::Column>{
        {"Секунда", 90}, {"Вы", 160}, {"Враг", 160}, {"Событие", 0, Align::BEGIN, true}});
    for (report_text::Second& second : report_text::course(replay)) {
        const bool is_marked = !second.marks.empty();
        table->add_line({{text::filled("%d с", second.t), is_marked ? UI::GOLD : UI::DIM},
                         {std::move(second.own), second.has_gained ? Colour::hex("b8f0a8") : UI::CREAM},
                         {std::move(second.enemy), UI::RED},
                         {std::move(second.marks), Colour::hex("ffb05a")}});
    }
    return table;
}

void add_skill(Body& body, report_text::Skill skill, std::size_t number) {
    auto line = report_line(skill.line, 20);
    if (skill.seconds.empty()) {
        body.add(std::move(line));
        return;
    }
    bool& is_open = body.keep("skill" + std::to_string(number), false);
    auto fold = UI::fold({"По секундам ▸", "Свернуть ▴", "AreaSecs", 18}, is_open,
                         [seconds = std::move(skill.seconds)] {
                             auto lines = UI::vbox({}, 2);
                             for (const std::string& second : seconds)
                                 lines->add(UI::text_line(second, UI::DIM, 18));
                             return std::unique_ptr<Control>(std::move(lines));
                         });
    body.add(std::move(line));
    body.add(std::move(fold));
}

}  // namespace

void add_troops_of(Body& body, const Report& report, const std::vector<TroopRow>& rows, Race race,
                   bool is_own) {
    const bool is_new = report.loss_kind.has_value();
    auto table = troop_table(is_new);
    TroopRow sum;
    for (TroopRow row : rows) {
        if (is_own && row.light == 0) row.light = math::to_int(report.light.get(row.key));
        const Texture picture =
            race == Race::none ? UI::icon_tex(name_of(row.key.type)) : UI::unit_tex(race, row.key.type);
        const std::string& name = race == Race::none ? data().troops.units[row.key.type].name
                                                     : data().troop_name(row.key.type, race);
        std::vector<TextTable::Cell> cells{
            picture_cell(picture), {name + " " + std::string(static_cast<std::size_t>(row.key.tier), 'I')}};
        add_counts(cells, row, is_new);
        table->add_line(std::move(cells));
        sum.initial += row.initial, sum.light += row.light, sum.wounded += row.wounded;
        sum.dead += row.dead, sum.left += row.left;
    }
    std::vector<TextTable::Cell> cells{{""}, {"Всего", UI::GOLD}};
    add_counts(cells, sum, is_new);
    table->add_line(std::move(cells));
    body.add(
        UI::card(std::move(table), UI::NAVY_CARD, is_own ? Colour::hex("6fa8ff") : Colour::hex("ff6a5a")));
}

void add_details(Body& body, const Report& report) {
    const Replay& replay = report.battle->replay;
    if (const std::vector<ReportLine> extras = report_text::extras(replay); !extras.empty()) {
        auto lines = UI::vbox({}, 4);
        for (const ReportLine& line : extras) lines->add(report_line(line, 20));
        body.add(UI::card(std::move(lines)));
    }
    if (replay.frames.size() < 2) {
        if (!replay.empty()) body.add(UI::text_line("Ход боя: запись боя не сохранилась", UI::DIM, 20));
        return;
    }
    auto fold =
        UI::fold({"Ход боя ▾", "Ход боя ▴", "course"}, body.keep("course", false), [&body, id = report.id] {
            const auto found = std::ranges::find(body.game.reports, id, &Report::id);
            const bool is_whole = found != body.game.reports.end() && found->battle;
            return is_whole ? UI::card(course_table(found->battle->replay)) : nullptr;
        });
    body.add(std::move(fold));
}

void add_events(Body& body, const Report& report) {
    const BattleReport& battle = *report.battle;
    std::vector<report_text::Event> events = report_text::events(battle.replay);
    if (events.empty()) return;
    body.add(UI::title("Умения и события боя", 24));
    auto table = std::make_unique<TextTable>(
        std::vector<TextTable::Column>{{"", 60}, {"", 220}, {"", 0, Align::BEGIN, true}}, 18);
    for (report_text::Event& event : events)
        table->add_line({{text::filled("%d с", event.t), UI::DIM},
                         {std::move(event.who), event.colour},
                         {std::move(event.what), event.colour}});
    body.add(UI::card(std::move(table)));
    std::size_t number = 0;
    for (report_text::Skill& skill : report_text::skills(battle)) add_skill(body, std::move(skill), ++number);
}

void add_counters(Body& body, const Report& report) {
    const std::vector<ReportLine> counters = report_text::counters(*report.battle);
    if (counters.empty()) return;
    auto lines = UI::vbox({}, 4);
    for (const ReportLine& line : counters) lines->add(report_line(line, 20));
    body.add(UI::title("Контры родов войск", 24));
    body.add(UI::card(std::move(lines)));
}
