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
    : shell_(shell), button_(root.add<Panel>(hud_box(UI::GOLD))), list_(root.add<Column>(6)) {
    button_.set_name("builder_btn");
    button_.set_min_size({WIDTH, 0});
    button_.place(Control::BOTTOM_RIGHT, {-FROM_RIGHT, -FROM_BOTTOM, -FROM_RIGHT, -FROM_BOTTOM});
    button_.set_growth(Align::END, Align::END);
    button_.on_tap = [this] {
        is_open_ = !is_open_;
        refresh();
    };
    Column& column = button_.add<Column>(0);
    auto number = UI::outlined("0/1", 20, LIGHT);
    count_ = number.get();
    column.add(UI::hbox({hammer(44), std::move(number)}, 6)).set_content_align(Align::CENTER);
    time_ = &column.add(UI::outlined("", 15, LIGHT));
    time_->set_text_align(Align::CENTER, Align::CENTER);

    list_.set_name("builder_box");
    list_.set_growth(Align::END, Align::END);
}

double BuildersPanel::top() const { return list_.shown() ? list_.rect().top : button_.rect().top; }

std::string BuildersPanel::sign() const {
    const GameState& game = shell_.game;
    std::string sign = text::filled("%s|%d|%d", name_of(game.race), builders(game), is_open_);
    for (const BuildEntry& entry : game.build_queue)
        sign += text::filled("|%s:%d:%d:%d", entry.key.text(), entry.level,
                             rules::can_ask_help(game, entry.key), rules::can_finish_free(game, entry.key));
    return sign;
}

void BuildersPanel::refresh() {
    const GameState& game = shell_.game;
    button_.set_visible(shell_.outlook.on_city() && shell_.outlook.is_calm());
    list_.set_visible(button_.visible() && is_open_);
    if (std::string now = sign(); now != signature_) {
        signature_ = std::move(now);
        fill();
    }
    count_->set_text(text::filled("%d/%d", game.build_queue.size(), builders(game)));
    const bool free = has_free(game);
    if (std::exchange(was_free_, free) != free) {
        button_.set_style(hud_box(free ? UI::GREEN : UI::GOLD, 3));
        time_->set_colour(free ? UI::GREEN : LIGHT);
    }
    const double list_bottom = -FROM_BOTTOM - button_.size().y - LIST_ABOVE;
    list_.place(Control::BOTTOM_RIGHT, {-FROM_RIGHT, list_bottom, -FROM_RIGHT, list_bottom});
    tick();
}

void BuildersPanel::tick() {
    if (!button_.visible()) return;
    const GameState& game = shell_.game;
    const auto soonest = std::ranges::min_element(game.build_queue, {}, &BuildEntry::end);
    time_->set_text(has_free(game) || soonest == game.build_queue.end()
                        ? "свободен"
                        : text::fmt_time(static_cast<double>(soonest->end) - game.sys_time()));
    for (const Slot& slot : slots_) {
        const BuildEntry* const entry = rules::building_queue_entry(game, slot.key);
        if (!entry) continue;
        const auto start = static_cast<double>(entry->start), end = static_cast<double>(entry->end);
        slot.time->set_text(text::fmt_time(end - game.sys_time()));
        slot.bar->set_value((game.sys_time() - start) / std::max(1.0, end - start));
    }
}

void BuildersPanel::fill() {
    list_.clear();
    slots_.clear();
    if (!is_open_) return;
    for (const BuildEntry& entry : shell_.game.build_queue) add_busy(entry);
    for (std::size_t i = shell_.game.build_queue.size(); i < builders(shell_.game); ++i) add_free();
}

void BuildersPanel::add_free() {
    Panel& slot = list_.add<Panel>(hud_box(UI::GREEN));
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
    const GameState& game = shell_.game;
    const BuildingId key = entry.key;
    Panel& slot = list_.add<Panel>(hud_box(UI::GOLD));
    slot.set_min_size({250, 0});
    slot.on_tap = [this, key] { press_busy(key); };
    Row& row = slot.add<Row>(8);
    row.add(hammer(34));
    Column& column = row.add<Column>(2);
    column.expand_width();
    column.set_align(Align::FILL, Align::CENTER);
    column.add(UI::label(text::filled("%s → %d", data().building_name(key, game.race), entry.level), 17));
    Label& left = column.add(UI::label("", 15, LIGHT));
    slots_.push_back({key, &left, &column.add(UI::bar(0, 1, BAR, 5, UI::GOLD))});

    const auto add_button = [&row](std::unique_ptr<Button> button, double width) -> Button& {
        button->set_min_size({width, BUTTON_HEIGHT});
        button->set_align(Align::FILL, Align::CENTER);
        return row.add(std::move(button));
    };
    if (rules::can_finish_free(game, key)) {
        add_button(UI::gold_button(
                       "Бесплатно",
                       [this, key] {
                           is_open_ = false;
                           action::free_finish(shell_.game, key);
                           refresh();
                       },
                       16),
                   110);
        return;
    }
    if (!game.is_offline() && rules::can_ask_help(game, key))
        add_button(UI::button(
                       "Помощь", [this, key] { action::ask_help(shell_.game, key); }, 16),
                   110)
            .set_icon(UI::tex("assets/sprites/ui/m_help.png"), {28, 28});
    add_button(
        UI::yellow_button(
            "Ускорить", [this, key] { shell_.windows.open(window::speedup, QueueKind::build, key); }, 16),
        96);
}

void BuildersPanel::press_busy(BuildingId key) {
    is_open_ = false;
    if (!action::free_finish(shell_.game, key)) shell_.windows.open(window::building, key);
    refresh();
}

void BuildersPanel::press_free() {
    is_open_ = false;
    refresh();
    const QuestTask* const task = rules::current_quest(shell_.game);
    const bool builds = task && task->type == TaskType::building;
    shell_.windows.open(window::building, builds ? task->key : rules::TOWN_HALL);
}
