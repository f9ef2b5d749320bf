/*
 * Lays out the window of one building: a sticky left column with its picture, level and next step,
 * and a right column of sections picked by the building's key and level. Everything is made from
 * the state of the moment, and a change shows when the body is renewed and `building_window` runs
 * again. What must outlast a renewal, such as the pause for taps after an upgrade, is held through
 * `body.keep`. `guard_taps` has to come last, since it reaches the buttons that already stand in
 * the body.
 */
#include "base/format.h"
#include "content/buildings.h"
#include "content/game.h"
#include "engine/frames.h"
#include "game/city/actions.h"
#include "kit/ui.h"
#include "screens/shell/toasts.h"
#include "screens/windows/city/list.h"
#include "screens/windows/city/needs.h"
#include "screens/windows/city/pictures.h"
#include "screens/windows/city/sections.h"
#include "screens/windows/city/sticky_column.h"
#include "screens/windows/city/upgrade.h"

namespace {

constexpr double LEFT = 340;

void add_progress(Body& body, Column& column, const BuildEntry& entry) {
    GameState& game = body.game;
    const BuildingId key = entry.key;
    const auto end = static_cast<double>(entry.end);
    column.add(UI::label(text::filled("Идёт улучшение до %d ур.", entry.level), 22, UI::GOLD));
    column.add(body.countdown("осталось ", end));
    // Which button is offered is settled while the window is built, so it is built again once
    // `free_finish_s` seconds are left. With an end at 1000 and 300 free seconds that is at 700.
    body.renew_at(end - data().game.free_finish_s);
    // The handlers copy the key and keep nothing of `entry`, so a press doesn't depend on the
    // queue entry still being there.
    if (rules::can_finish_free(game, key))
        column.add(UI::gold_button("Бесплатно", [&game, key] { action::free_finish(game, key); }))
            .set_name("free");
    else
        column
            .add(UI::gold_button(
                "Ускорить",
                [&body, key] { body.shell.windows.open_above(window::speedup, QueueKind::build, key); }))
            .set_name("speed_up");
}

/// What the building is, and its next step.
void fill_left(Body& body, Column& column, BuildingId key) {
    const GameState& game = body.game;
    const Building& building = data().buildings.at(key);
    const int level = rules::building_level(game, key);
    column.add(UI::shining(UI::building_tex(game.race, key, UI::LATER), {LEFT, 270}));
    column.add(UI::label(text::filled("Уровень %d / %d", level, building.max_level), 24, UI::GOLD));
    column.add(UI::bar(level, building.max_level, LEFT, 10));
    // A running upgrade takes the place of the upgrade button. At the highest level with nothing
    // in the queue neither is shown.
    if (const BuildEntry* const entry = rules::building_queue_entry(game, key)) {
        add_progress(body, column, *entry);
    } else if (upgrade::is_heavy(game, key) && level < building.max_level) {
        column.add(upgrade::button(body, key));
        needs::add_short(column, game, key);
    }
    column.add(section::rule(body, game.bw(building.role), 20, UI::DIM));
}

void fill_right(Body& body, Column& column, BuildingId key) {
    const GameState& game = body.game;
    const int level = rules::building_level(game, key);
    // Level 0 means there is nothing to produce or train with yet. The sections further down that
    // don't test the level are shown even then.
    if (level > 0) {
        if (rules::is_production(key)) section::production(body, column, key);
        // All the types are tried, because nothing here limits a building to one: each type that
        // trains in it gets a section of its own.
        for (const TroopType type : TROOP_TYPES)
            if (rules::troop_building(type) == key) section::training(body, column, key, type);
    }
    if (key == rules::HOSPITAL) section::hospital(body, column);
    if (key == "embassy"_id) section::embassy(body, column);
    if (key == "watchtower"_id) section::watchtower(body, column);
    if (key == "market"_id) section::market(body, column);
    if (key == rules::ACADEMY && level > 0) section::research(body, column);
    if (key == rules::WALL && level > 0) section::wall(body, column);
    if (key == rules::TOWN_HALL) section::town_hall(body, column);
    // The timer and the preview of the next level exclude each other, and a building at its
    // highest level gets neither.
    if (const BuildEntry* const entry = rules::building_queue_entry(game, key))
        section::timer(body, column, text::filled("Улучшение до %d ур.", entry->level), QueueKind::build,
                       key);
    else if (level < data().buildings.at(key).max_level)
        upgrade::add_next_level(body, column, key);
}

/// When an upgrade ends under the finger, other buttons come to lie there: for a moment none of them answers.
void guard_taps(Body& body, BuildingId key) {
    constexpr double GUARD = 1;
    bool& was_building = body.keep("was_building", false);
    double& until = body.keep("guarded_until", 0.0);
    const bool is_building = rules::building_queue_entry(body.game, key) != nullptr;
    // Fires just once, on the build that finds the queue entry gone: if that happens at 50.0, taps
    // are ignored until 51.0. `was_building` starts as false, so merely opening the window never
    // sets the pause.
    if (std::exchange(was_building, is_building) && !is_building) until = frames::now() + GUARD;
    if (frames::now() >= until) return;
    for (Button* const button : body.all<Button>()) button->set_input(Control::Input::IGNORE);
    // The buttons stay deaf until they are made anew, hence the renewal at the end of the pause.
    // That build finds `was_building` false and the time past, and returns early.
    body.after(until - frames::now(), [&body] { body.renew(); });
}

}  // namespace

std::unique_ptr<Control> section::rule(Body& body, std::string text, double size, const Colour& colour) {
    auto words = UI::expand(UI::label(text, size, colour, true));
    words->set_align(Align::FILL, Align::CENTER);
    // The text is captured by value because the toast is shown long after this function has
    // returned. The label takes the free width, which leaves the button its 48 by 48 at the end.
    auto more = UI::button("i", [&toasts = body.shell.toasts, text] { toasts.show(text); });
    more->set_min_size({48, 48});
    more->set_align(Align::END, Align::CENTER);
    return UI::hbox({std::move(words), std::move(more)}, 8);
}

void building_window(Body& body, BuildingId key) {
    body.set_title(data().building_name(key, body.game.race));
    Row& columns = body.add<Row>(24.0);
    auto& left = columns.add<StickyColumn>(10.0);
    left.set_min_size({LEFT, 0});
    Column& right = columns.add<Column>(14.0);
    right.expand_width();
    fill_left(body, left.content(), key);
    fill_right(body, right, key);
    guard_taps(body, key);
}
