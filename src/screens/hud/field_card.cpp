#include "screens/hud/field_card.h"

#include <algorithm>

#include "base/format.h"
#include "base/text.h"
#include "engine/animation.h"
#include "game/march/battle_report.h"
#include "game/march/reports.h"
#include "kit/ui.h"
#include "screens/hud/outcome_badge.h"
#include "screens/shell/safe_area.h"
#include "screens/windows/army/list.h"

namespace {

constexpr double LEAST_WIDTH = 400, STAYS = 10;
constexpr std::string_view SEPARATOR = " · ", TAKEN = "Унесли";

double total(const Resources& amounts) {
    double sum = 0;
    for (const auto& [resource, amount] : amounts) sum += amount;
    return sum;
}

/// "500 × 4" where as much of each was taken.
std::string taken(const Resources& loot) {
    const bool alike = loot.size() >= 2 && std::ranges::all_of(loot, [&](const auto& one) {
                           return one.second == loot.begin()->second;
                       });
    if (!alike) return text::fmt(total(loot));
    return text::filled("%s × %d", text::fmt(loot.begin()->second), loot.size());
}

std::string_view title(const Report& report) {
    if (report.win) return "Победа";
    return report.title.find("Отступление") != std::string::npos ? "Отступление" : "Поражение";
}

std::string opponent(const Report& report) {
    if (!report.target.empty()) return report.target;
    return report.battle ? report.battle->enemy.name : "";
}

}  // namespace

std::vector<std::string> outcome_lines(const Report& report, Race race) {
    std::string text = rules::loss_text(rules::loss_sums(report), race);
    const BattleReport* const battle = report.battle ? &*report.battle : nullptr;
    const bool has_loot = total(report.loot) > 0;
    if (battle && battle->why == BattleEnd::empty) {
        text = "войск в городе не было";
        if (has_loot) text += " · унесли: " + taken(report.loot);
    }
    if (battle && battle->why == BattleEnd::time && !battle->replay.frames.empty())
        text = text::filled("время боя вышло: у врага %s · %s",
                            text::fmt(battle->replay.frames.back().troops_b), text);
    if (report.side == ReportSide::attack && report.win && has_loot)
        text += " · добыча " + text::fmt(total(report.loot));
    std::vector<std::string> lines = text::split(text, SEPARATOR);
    for (std::string& line : lines) line = text::capitalized(line);
    return lines;
}

Vec2 card_place(Vec2 card, Vec2 screen, const std::optional<Rect>& builders,
                const std::optional<Rect>& queues) {
    constexpr double FROM_RIGHT = 24, FROM_BOTTOM = 136, ABOVE_BUILDERS = 18, BESIDE_QUEUES = 12, TOP = 80;
    Vec2 at{screen.x - card.x - FROM_RIGHT, screen.y - card.y - FROM_BOTTOM};
    const auto meets = [&](const std::optional<Rect>& other) {
        return other && other->overlaps(Rect::sized(at.x, at.y, card.x, card.y));
    };
    if (meets(builders)) at.y = std::max(TOP, builders->top - card.y - ABOVE_BUILDERS);
    if (meets(queues)) at.x = std::max(FROM_RIGHT, queues->left - card.x - BESIDE_QUEUES);
    return at;
}

FieldCard::FieldCard(Control& layer, Shell& shell) : layer_(layer), shell_(shell) {
    window_switched_ = shell.windows.switched.connect([this] {
        if (this->shell_.windows.is_open()) hide();
    });
}

void FieldCard::hide() {
    if (card_) card_->remove();
    card_ = {};
}

void FieldCard::show(const Report& report) {
    constexpr double BADGE = 72;
    hide();
    const Colour colour = Colour::hex(report.win ? "ffd65a" : "ff6a5a");
    Panel& panel = layer_.add<Panel>(UI::box({0.04F, 0.08F, 0.17F}, colour, 14, 3, 10));
    card_ = panel;
    panel.set_name("field_card");
    panel.set_min_size({LEAST_WIDTH, 0});
    panel.on_tap = [this, id = report.id] { open(id); };

    Row& row = panel.add<Row>(12);
    Panel& badge = row.add<Panel>(UI::box(Colour::hex(report.win ? "2c6e3a" : "7a2320"), colour, 36, 3, 0));
    badge.set_input(Control::Input::IGNORE);
    badge.set_min_size({BADGE, BADGE});
    badge.set_align(Align::BEGIN, Align::CENTER);
    badge.set_drawing([win = report.win](Item& item, Vec2 size) { draw_outcome_badge(item, size / 2, win); });

    Column& column = row.add<Column>(0);
    column.set_align(Align::FILL, Align::CENTER);
    column.add(UI::title(std::string(title(report)), 28, colour));
    column.add(UI::label(opponent(report), 19));
    for (const std::string& line : outcome_lines(report, shell_.game.race))
        column.add(UI::label(line, 19, line.starts_with(TAKEN) ? Colour::hex("ff7d6b") : UI::CREAM));
    column.add(UI::label("Коснитесь — отчёт боя", 18, Colour::hex("e9dcc0")));

    const auto fade = [&panel](double alpha) {
        panel.item().set_tint(WHITE.with_alpha(static_cast<float>(alpha)));
    };
    fade(0);
    panel.animate(
        Animation().change(0, 1, 0.2, fade).wait(STAYS).change(1, 0, 0.5, fade).call([this] { hide(); }));
    panel.every(0.25, [this] { place(); });
    place();
}

void FieldCard::place() {
    const auto seen = [this](const char* name) -> std::optional<Rect> {
        const Control* const part = shell_.hud.find(name);
        if (!part || !part->shown() || part->children().empty()) return {};
        return part->on_canvas();
    };
    if (card_)
        card_->set_position(card_place(card_->size(), layer_.size(), seen("builder_btn"), seen("queue_box")));
}

void FieldCard::open(Id report) {
    hide();
    if (std::ranges::find(shell_.game.reports, report, &Report::id) != shell_.game.reports.end())
        shell_.windows.open(window::report, report);
    else
        shell_.windows.open(window::reports);
}
