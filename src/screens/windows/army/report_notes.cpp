/*
 * Builds the pages of the report window for a scouted city, a garrison's fight, short notes and
 * plain marches. Each page function fills the given Body piece by piece, so the order of the add
 * calls is the order of the page. The headline, date and loss lines go through shared helpers or
 * report_text, and all pages but the scouted city's first ask for the compact size. Button
 * callbacks run after the page function has returned, so they hold the Shell by reference and
 * copies of ids or positions, not the Body or the Report.
 */
#include "base/format.h"
#include "content/buildings.h"
#include "content/table.h"
#include "engine/device.h"
#include "game/city/buildings.h"
#include "game/march/targets.h"
#include "kit/ui.h"
#include "screens/shell/guide.h"
#include "screens/windows/army/list.h"
#include "screens/windows/army/parts.h"
#include "screens/windows/army/report_page.h"

// Reports that tell of no battle of the player's own, or of one without its course.

namespace {

constexpr Vec2 SHORT{1100, 0};  ///< a window for a few lines

void add_headline(Body& body, const ReportLine& line) {
    auto title = UI::title(line.text, 36, line.colour);
    title->set_text_align(Align::CENTER, Align::BEGIN);
    body.add(std::move(title));
}

void add_date(Body& body, std::string text) {
    auto line = UI::text_line(std::move(text), UI::DIM, 20);
    line->set_text_align(Align::CENTER, Align::BEGIN);
    body.add(std::move(line));
}

void add_lines(Body& body, const std::vector<ReportLine>& lines) {
    for (const ReportLine& line : lines) body.add(report_line(line));
}

/// "05.01 14:30 · Вепрь"
std::string date_and_target(const Report& report) {
    const std::string date = report_text::short_date(report.time, device().utc_offset);
    return report.target.empty() ? date : date + " · " + report.target;
}

// A scouted city.

std::unique_ptr<Control> stock_row(const Resources& stock) {
    auto row = UI::hbox({}, 12);
    // The order is fixed and a resource of zero keeps its card, so the row has four cards for each
    // city.
    for (const Resource res : {Resource::food, Resource::wood, Resource::stone, Resource::gold})
        row->add(UI::expand(UI::card(UI::res_chip(res, text::fmt(stock.get(res)), 26))));
    return row;
}

std::unique_ptr<Control> defenders(const ScoutView& city) {
    auto column = UI::vbox({UI::title("Герои дома", 22)}, 6);
    // A hero without an id has no face to look up, so null is passed in place of the portrait;
    // name and level are shown all the same.
    for (const ScoutView::HeroRow& hero : city.heroes)
        column->add(
            UI::hbox({hero.id.empty() ? nullptr : UI::portrait(UI::face_tex(hero.id.text()), 56, hero.level),
                      UI::label(text::filled("%s · %d ур.", hero.name, hero.level), 20)},
                     10));
    // An empty list gets a line of its own, so that the heading doesn't stand over nothing. The
    // garrison below does the same.
    if (city.heroes.empty()) column->add(UI::label("Все герои в походе", 20, UI::DIM));
    column->add(UI::title("Гарнизон союзников", 22));
    for (const ScoutView::Ally& ally : city.garrison)
        column->add(UI::label(text::filled("%s — %s бойцов", ally.name, text::fmt(ally.count)), 20));
    if (city.garrison.empty()) column->add(UI::label("Подкреплений нет", 20, UI::DIM));
    return UI::expand(UI::card(std::move(column)));
}

std::unique_ptr<Control> city_buttons(Body& body, const Report& report) {
    Shell& shell = body.shell;
    // The city may be gone from the map by the time the report is read. Then there is nothing to
    // attack or show, and the caller gets null instead of a row.
    const MapObject* const city = rules::obj(body.game, report.target_id);
    if (!city) return nullptr;
    // The place in the report comes first, and the city's present place serves only if the report
    // has none. It is copied now, because the city pointer may no longer hold when the button is
    // pressed.
    const auto show = [&shell, at = report.pos.value_or(city->at())] {
        shell.windows.close_all();
        shell.guide.focus_map(at);
    };
    // The attack button keeps the city's id rather than the pointer, for the same reason.
    auto row = UI::hbox(
        {UI::gold_button(
             "Атаковать",
             [&shell, id = city->id] { shell.windows.open(window::march, id, MarchKind::attack, Vec2()); },
             26, 260),
         UI::button("На карте", show, 26, 200)},
        16);
    row->set_content_align(Align::CENTER);
    return row;
}

double watchtower_warning() {
    // The time is read from the building table, so the hint in note_page follows the game's data;
    // without such a level it is 0. The level 5 here, SEES_MORE and the "5 ур." in the hint's text
    // must change together.
    const BuildingLevel* const level = data().building_level("watchtower", 5);
    return level ? level->alert_s : 0;
}

}  // namespace

void scout_page(Body& body, const Report& report) {
    // report.scout must be set: it is dereferenced without a check, so the caller has to choose
    // this page only for reports that carry a scouted city.
    const ScoutView& city = *report.scout;
    const GameState& game = body.game;
    add_headline(body, {"Разведка удалась", report_text::VICTORY});
    add_date(body, report_text::scouted_city(report, game.race, device().utc_offset));
    // A city without a wall gets no line, rather than "0 / 0". A burning wall changes both the
    // text and the colour.
    if (city.wall_max > 0)
        body.add(UI::label(text::filled("Стена %s / %s%s", text::fmt(city.wall_now), text::fmt(city.wall_max),
                                        city.burning ? " (горит)" : ""),
                           22, city.burning ? UI::RED : UI::CREAM));
    body.add(UI::title("Можно унести", 24));
    body.add(stock_row(city.resources));
    auto troops =
        UI::vbox({UI::title(text::filled("Войска в городе: %s", text::fmt(army_size(city.troops))), 22),
                  UI::army_lines(city.troops, city.race, 20)},
                 6);
    body.add(UI::hbox({UI::expand(UI::card(std::move(troops))), defenders(city)}, 14));
    // city_buttons returns null for a city that can't be found, and the page then ends with the
    // troops.
    if (auto buttons = city_buttons(body, report)) body.add(std::move(buttons));
}

void garrison_page(Body& body, const Report& report) {
    body.set_compact(SHORT);
    // Both the words and the colour follow report.win, so the two conditions have to stay in step.
    add_headline(body, {report.win ? "ГАРНИЗОН УСТОЯЛ" : "ГАРНИЗОН РАЗБИТ",
                        report.win ? report_text::VICTORY : report_text::DEFEAT});
    add_date(body, report_text::full_date(report.time, device().utc_offset));
    add_lines(body, report_text::garrison(report, body.game.race));
}

void note_page(Body& body, const Report& report) {
    body.set_compact(SHORT);
    GameState& game = body.game;
    add_headline(body, report_text::note_title(report, game.race));
    add_date(body, date_and_target(report));
    for (const std::string& line : report.extra) body.add(UI::card(UI::text_line(line)));
    // Loot is shown here only for market reports; other kinds that reach this page leave it out
    // even if they carry some.
    if (report.kind == ReportKind::market && !report.loot.empty()) body.add(loot_row(report, true));
    // report.pos only decides whether the button appears. The press itself goes to home_pos as it
    // is at that moment, so after another move the button still leads to the present city.
    if (report.kind == ReportKind::relocate && report.pos)
        body.add(UI::gold_button(
                     "Город на карте",
                     [&shell = body.shell] {
                         shell.windows.close_all();
                         shell.guide.focus_map(shell.game.home_pos());
                     },
                     26, 280))
            .set_align(Align::CENTER, Align::BEGIN);
    // The advice and the losses exclude each other: a report of being scouted never lists lost
    // troops, even if it has some.
    if (report.kind == ReportKind::scouted) {
        constexpr int SEES_MORE = 5;
        body.add(
            UI::text_line(game.bw("Разведка обычно перед нападением: держите войска дома, поднимите стены, "
                                  "позовите союзников в посольство."),
                          UI::GOLD));
        // The hint is for those who still have something to gain: at watchtower level 4 it
        // appears, at level 5 it doesn't.
        if (rules::building_level(game, "watchtower") < SEES_MORE)
            body.add(UI::text_line(
                game.bw(text::filled("Дозорная башня 5 ур. даёт тревогу за %s и показывает силу врага.",
                                     text::fmt_time(watchtower_warning()))),
                UI::DIM));
    } else if (!report.lost.empty()) {
        body.add(UI::label("Потери отряда:", 22, UI::RED));
        body.add(UI::army_lines(report.lost, game.race));
    }
}

void plain_page(Body& body, const Report& report) {
    body.set_compact(SHORT);
    // A march counts as fought if it was won or cost anyone, dead or wounded. One that only
    // brought something home matches none of these and gets no headline, just its date and loot.
    const bool was_fought = report.win || !report.lost.empty() || !report.wounded.empty();
    if (was_fought) add_headline(body, report_text::result(report));
    add_date(body, date_and_target(report));
    if (!report.lost.empty()) {
        body.add(UI::label("Потери отряда:", 22, UI::RED));
        body.add(UI::army_lines(report.lost, body.game.race));
    }
    // Experience alone is enough for this block, so the heading can appear without any loot. For a
    // defender the same row tells what was taken away, hence the other title.
    if (!report.loot.empty() || report.exp > 0) {
        body.add(UI::title(report.side == ReportSide::defense ? "Унесли из города" : "Добыча", 24));
        body.add(loot_row(report, true));
    }
    // Added without a condition and last, so it closes the page even when there were no losses and
    // no loot.
    add_outcome(body, report);
}
