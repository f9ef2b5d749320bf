#include "screens/hud/builders_panel.h"

#include <algorithm>

#include "base/format.h"
#include "game/city/actions.h"
#include "game/progress/guidance.h"
#include "kit/ui.h"
#include "screens/hud/plaque.h"
#include "screens/shell/outlook.h"
#include "screens/windows/city/list.h"

namespace {

constexpr double FROM_RIGHT = 18, FROM_BOTTOM = 128, LIST_ABOVE = 8, WIDTH = 112;
constexpr Colour LIGHT = Colour::hex("ffe7a8");

std::size_t builders(const GameState& game) { return static_cast<std::size_t>(std::max(1, game.queues_max)); }

bool has_free(const GameState& game) { return game.build_queue.size() < builders(game); }

std::unique_ptr<Control> hammer(double size) {
    return UI::image(UI::tex("assets/sprites/ui/m_build.png"), {size, size});
}

}  // namespace

BuildersPanel::BuildersPanel(Control& root, Shell& shell)
    : shell(shell), button(root.add<Panel>(hud_box(UI::GOLD))), list(root.add<Column>(6)) {
    button.set_name("builder_btn");
    button.set_min_size({WIDTH, 0});
    button.place(Control::BOTTOM_RIGHT, {-FROM_RIGHT, -FROM_BOTTOM, -FROM_RIGHT, -FROM_BOTTOM});
    button.set_growth(Align::END, Align::END);
    button.on_tap = [this] {
        is_open = !is_open;
        refresh();
    };
    Column& column = button.add<Column>(0);
    auto number = UI::outlined("0/1", 20, LIGHT);
    count = number.get();
    column.add(UI::hbox({hammer(44), std::move(number)}, 6)).set_content_align(Align::CENTER);
    time = &column.add(UI::outlined("", 15, LIGHT));
    time->set_text_align(Align::CENTER, Align::CENTER);

    list.set_name("builder_box");
    list.set_growth(Align::END, Align::END);
}

double BuildersPanel::top() const { return list.shown() ? list.rect().top : button.rect().top; }

std::string BuildersPanel::sign() const {
    const GameState& game = shell.game;
    std::string sign = text::filled("%s|%d|%d", name_of(game.race), builders(game), is_open);
    for (const BuildEntry& entry : game.build_queue)
        sign += text::filled("|%s:%d:%d:%d", entry.key.text(), entry.level,
                             rules::can_ask_help(game, entry.key), rules::can_finish_free(game, entry.key));
    return sign;
}

void BuildersPanel::refresh() {
    const GameState& game = shell.game;
    button.set_visible(shell.outlook.on_city() && shell.outlook.is_calm());
    list.set_visible(button.visible() && is_open);
    if (std::string now = sign(); now != signature) {
        signature = std::move(now);
        fill();
    }
    count->set_text(text::filled("%d/%d", game.build_queue.size(), builders(game)));
    const bool free = has_free(game);
    if (std::exchange(was_free, free) != free) {
        button.set_style(hud_box(free ? UI::GREEN : UI::GOLD, 3));
        time->set_colour(free ? UI::GREEN : LIGHT);
    }
    const double list_bottom = -FROM_BOTTOM - button.size().y - LIST_ABOVE;
    list.place(Control::BOTTOM_RIGHT, {-FROM_RIGHT, list_bottom, -FROM_RIGHT, list_bottom});
    tick();
}

void BuildersPanel::tick() {
    if (!button.visible()) return;
    const GameState& game = shell.game;
    const auto soonest = std::ranges::min_element(game.build_queue, {}, &BuildEntry::end);
    time->set_text(has_free(game) || soonest == game.build_queue.end()
                       ? "свободен"
                       : text::fmt_time(static_cast<double>(soonest->end) - game.sys_time()));
    for (const Slot& slot : slots) {
        const BuildEntry* const entry = rules::building_queue_entry(game, slot.key);
        if (!entry) continue;
        const auto start = static_cast<double>(entry->start), end = static_cast<double>(entry->end);
        slot.time->set_text(text::fmt_time(end - game.sys_time()));
        slot.bar->set_value((game.sys_time() - start) / std::max(1.0, end - start));
    }
}

void BuildersPanel::fill() {
    list.clear();
    slots.clear();
    if (!is_open) return;
    for (const BuildEntry& entry : shell.game.build_queue) add_busy(entry);
    for (std::size_t i = shell.game.build_queue.size(); i < builders(shell.game); ++i) add_free();
}

void BuildersPanel::add_free() {
    Panel& slot = list.add<Panel>(hud_box(UI::GREEN));
    slot.set_name("free_builder");
    slot.set_min_size({250, 0});
    slot.on_tap = [this] { press_free(); };
    Row& row = slot.add<Row>(8);
    row.add(hammer(34));
    row.add(UI::vbox(
        {UI::label("Строитель свободен", 17, UI::GREEN), UI::label("коснитесь — что построить", 14, UI::DIM)},
        0));
}

void BuildersPanel::add_busy(const BuildEntry& entry) {
    constexpr double BUTTON_HEIGHT = 52, BAR = 190;
    const GameState& game = shell.game;
    const BuildingId key = entry.key;
    Panel& slot = list.add<Panel>(hud_box(UI::GOLD));
    slot.set_min_size({250, 0});
    slot.on_tap = [this, key] { press_busy(key); };
    Row& row = slot.add<Row>(8);
    row.add(hammer(34));
    Column& column = row.add<Column>(2);
    column.expand_width();
    column.set_align(Align::FILL, Align::CENTER);
    column.add(UI::label(text::filled("%s → %d", data().building_name(key, game.race), entry.level), 17));
    Label& left = column.add(UI::label("", 15, LIGHT));
    slots.push_back({key, &left, &column.add(UI::bar(0, 1, BAR, 5, UI::GOLD))});

    const auto add_button = [&row](std::unique_ptr<Button> button, double width) -> Button& {
        button->set_min_size({width, BUTTON_HEIGHT});
        button->set_align(Align::FILL, Align::CENTER);
        return row.add(std::move(button));
    };
    if (rules::can_finish_free(game, key)) {
        add_button(UI::gold_button(
                       "Бесплатно",
                       [this, key] {
                           is_open = false;
                           action::free_finish(shell.game, key);
                           refresh();
                       },
                       16),
                   110);
        return;
    }
    if (!game.is_offline() && rules::can_ask_help(game, key))
        add_button(UI::button(
                       "Помощь", [this, key] { action::ask_help(shell.game, key); }, 16),
                   110)
            .set_icon(UI::tex("assets/sprites/ui/m_help.png"), {28, 28});
    add_button(
        UI::yellow_button(
            "Ускорить", [this, key] { shell.windows.open(window::speedup, QueueKind::build, key); }, 16),
        96);
}

void BuildersPanel::press_busy(BuildingId key) {
    is_open = false;
    if (!action::free_finish(shell.game, key)) shell.windows.open(window::building, key);
    refresh();
}

void BuildersPanel::press_free() {
    is_open = false;
    refresh();
    const QuestTask* const task = rules::current_quest(shell.game);
    const bool builds = task && task->type == TaskType::building;
    shell.windows.open(window::building, builds ? task->key : rules::TOWN_HALL);
}
