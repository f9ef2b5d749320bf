#include "screens/windows/building_panel.h"

#include "base/format.h"
#include "engine/frames.h"
#include "game/actions.h"
#include "game/city/buildings.h"
#include "kit/ui.h"

namespace {

constexpr int DEPTH = 3;
constexpr double FROM_EDGE = 40;

Task<> count_down(Label& label, const GameState& game, double end) {
    for (;;) {
        label.set_text(text::filled("Строится: %s", text::fmt_time(end - game.sys_time())));
        co_await frames::after(0.2);
    }
}

}  // namespace

BuildingPanel::BuildingPanel(Controls& controls, GameState& game) : controls(controls), game(game) {}

void BuildingPanel::open(BuildingId building, Align side) {
    close();
    key = building;
    Control& layer = controls.add_layer(DEPTH);
    layer.set_input(Control::Input::TAKE);
    layer.listen([this, &layer](const InputEvent& event) {
        // A tap beside the panel means the city.
        if (event.tap_press() && controls.at(event.position) == &layer) close();
        return event.pointer();
    });
    Panel& panel = layer.add<Panel>(UI::box(UI::NAVY_CARD.with_alpha(0.95F), UI::EDGE, 12, 2, 28));
    const double anchor = side == Align::BEGIN ? 0 : 1, x = side == Align::BEGIN ? FROM_EDGE : -FROM_EDGE;
    panel.place({anchor, 0.5, anchor, 0.5}, {x, 0, x, 0});
    panel.set_growth(side, Align::CENTER);
    panel.set_min_size({520, 0});
    Column& column = panel.add<Column>(14);
    window = layer;
    content = column;
    refresh();
}

void BuildingPanel::close() {
    if (!window) return;
    window->remove();
    since = frames::now();
}

void BuildingPanel::refresh() {
    if (!content) return;
    content->clear();
    fill(*content);
}

void BuildingPanel::fill(Control& column) {
    const int level = rules::building_level(game, key);
    const std::string& name = data().building_name(key, game.race);
    column.add(UI::title(level > 0 ? text::filled("%s · %d", name, level) : name)).set_name("title");
    column.add(UI::label(game.bw(data().buildings.at(key).role), 20, UI::DIM, true));
    if (const BuildEntry* const entry = rules::building_queue_entry(game, key))
        add_work(column, *entry);
    else
        add_offer(column);
    column.add(UI::button("Закрыть", [this] { close(); })).set_name("close");
}

void BuildingPanel::add_work(Control& column, const BuildEntry& entry) {
    Label& label = column.add(UI::label(""));
    label.tasks().add(count_down(label, game, static_cast<double>(entry.end)));
}

void BuildingPanel::add_offer(Control& column) {
    const std::string refusal = rules::upgrade_block(game, key);
    const int next = rules::building_level(game, key) + 1;
    if (data().building_level(key, next)) {
        column.add(UI::cost_row(rules::build_cost(game, key), game.resources));
        column.add(UI::label(
            text::filled("Время: %s", text::fmt_time(static_cast<double>(rules::build_time(game, key))))));
    }
    if (!refusal.empty()) column.add(UI::label(refusal, 20, UI::RED, true)).set_name("refusal");
    Button& start = column.add(UI::gold_button(next > 1 ? "Улучшить" : "Построить", [this] {
        if (action::start_upgrade(game, key)) close();
    }));
    start.set_name("upgrade");
    UI::why(start, refusal);
}
