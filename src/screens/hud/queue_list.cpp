#include "screens/hud/queue_list.h"

#include <algorithm>
#include <cmath>

#include "base/format.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/status.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/hud/plaque.h"
#include "screens/shell/guide.h"
#include "screens/windows/city/list.h"

namespace {

constexpr double LEAST_WIDTH = 316, GAP = 6;
constexpr Colour SELECTED = Colour::hex("ffe08a"), HEAD = Colour::hex("ffe7a8");

bool can_come_home(const March& march) {
    return march.phase != MarchPhase::back && march.kind != MarchKind::scout;
}

/// For what `write` puts there.
std::unique_ptr<Label> words(double size, const Colour& colour) {
    auto label = UI::label("", size, colour);
    label->set_name("under_way");
    label->set_fit(Label::Fit::CUT);
    label->expand_width();
    return label;
}

/// Its row gets wider with it, within limits, but not narrower again: a countdown would make it tremble.
void write(Label& line, std::string text) {
    constexpr double MOST = 280, STEP = 10;
    if (line.text() == text) return;
    line.set_text(std::move(text));
    const double needed = std::ceil(line.look().width(line.text()) / STEP) * STEP;
    line.set_min_size({std::max(line.min_size().x, std::min(needed, MOST)), 0});
}

std::unique_ptr<Control> face(const March& march, MarchPhase phase) {
    constexpr double HOLDER_WIDTH = 58, HOLDER_HEIGHT = 56, FACE = 52, SCOUT = 44;
    auto holder = UI::spacer(HOLDER_WIDTH, HOLDER_HEIGHT);
    if (march.hero.empty())
        holder->add(UI::image(UI::tex("assets/sprites/ui/m_scout.png"), {SCOUT, SCOUT})).set_position({2, 4});
    else
        holder->add(UI::portrait(UI::face_tex(march.hero.text()), FACE)).set_position({0, 0});
    Control& badge = holder->add(UI::spacer(26, 26));
    badge.set_position({32, 30});
    badge.set_drawing([phase](Item& item, Vec2 size) { draw_phase_badge(item, size / 2, 13, phase); });
    holder->set_align(Align::BEGIN, Align::CENTER);
    return holder;
}

}  // namespace

void draw_phase_badge(Item& item, Vec2 centre, double radius, MarchPhase phase) {
    item.draw_circle(centre, radius + 2, {0.02F, 0.03F, 0.06F, 0.9F});
    item.draw_circle(centre, radius, phase_colour(phase).darkened(0.15F));
    item.draw_ring(centre, radius, Colour::hex("f3d27a"), 1.5);
    UI::phase_glyph(item, centre, name_of(phase));
}

std::string QueueList::sign() const {
    std::string sign = armies_text(shell_.game);
    for (const QueueRow& row : queue_rows(shell_.game, false)) sign += "|" + row.key();
    for (const March& march : shell_.game.marches)
        sign += text::filled("|%s:%d:%d", march.id.text(),
                             static_cast<int>(rules::shown_phase(shell_.game, march)),
                             shell_.map.is_selected(march.id));
    return sign;
}

void QueueList::refresh(double height) {
    const std::vector<QueueRow> rows = queue_rows(shell_.game, false);
    if (std::string now = sign(); now != signature_) {
        signature_ = std::move(now);
        fill(rows);
    }
    for (std::size_t i = 0; i < rows.size() && i < shown_.size(); ++i) {
        write(*shown_[i].head, rows[i].line());
        shown_[i].bar->set_value(rows[i].share);
    }
    for (const Shown& row : shown_) {
        const March* const march = rules::march_by_id(shell_.game, row.march);
        if (!march) continue;
        const MarchLines lines = march_lines(shell_.game, *march, counts_);
        write(*row.head, lines.head);
        write(*row.detail, lines.detail);
    }
    fit(height);
}

void QueueList::count_soldiers() {
    for (const Shown& row : shown_) {
        const March* const march = rules::march_by_id(shell_.game, row.march);
        if (march && march->phase == MarchPhase::fight)
            write(*row.detail, march_lines(shell_.game, *march, counts_).detail);
    }
}

void QueueList::fill(const std::vector<QueueRow>& rows) {
    box_.clear();
    shown_.clear();
    if (const std::string head = armies_text(shell_.game); !head.empty())
        box_.add(UI::outlined(head, 19, HEAD)).set_text_align(Align::END, Align::CENTER);
    area_ = &box_.add<ScrollArea>();
    content_ = &area_->add<Margins>();
    Column& list = content_->add<Column>(GAP);
    for (const QueueRow& row : rows) add_work(list, row);
    for (const March& march : shell_.game.marches) add_march(list, march);
    area_->set_visible(!shown_.empty());
    if (std::ranges::count_if(shell_.game.marches, &can_come_home) >= 2)
        box_.add(UI::gold_button(
                     "Вернуть все", [this] { recall_all(); }, 18, 200))
            .set_align(Align::END, Align::BEGIN);
}

void QueueList::add_work(Column& list, const QueueRow& row) {
    constexpr double ICON = 44, BAR = 230;
    Panel& panel = list.add<Panel>(hud_box(UI::EDGE));
    panel.on_tap = [this, kind = row.kind, building = row.building] {
        shell_.windows.open(window::speedup, kind, building);
    };
    Row& line = panel.add<Row>(8);
    line.add(UI::image(queue_icon(shell_.game, row), {ICON, ICON}));
    Column& column = line.add<Column>(3);
    column.expand_width();
    column.set_align(Align::FILL, Align::CENTER);
    Label& head = column.add(words(18, UI::CREAM));
    ProgressBar& bar = column.add(UI::bar(0, 1, BAR, 10, Colour::hex("6fd0ff")));
    shown_.push_back({&head, nullptr, &bar, {}});
}

void QueueList::add_march(Column& list, const March& march) {
    constexpr double HOME_WIDTH = 74, HOME_HEIGHT = 44, QUESTION_LEFT = 330;
    const bool selected = shell_.map.is_selected(march.id);
    const MarchPhase phase = rules::shown_phase(shell_.game, march);
    Panel& panel = list.add<Panel>(hud_box(selected ? SELECTED : phase_colour(phase), 3));
    panel.on_tap = [this, id = march.id] {
        const March* const tapped = rules::march_by_id(shell_.game, id);
        if (!tapped) return;
        const bool scouts = tapped->kind == MarchKind::scout;
        shell_.guide.focus_map(rules::shown_pos(shell_.game, *tapped));
        if (!scouts) shell_.map.select({id});
    };
    Row& line = panel.add<Row>(8);
    line.add(face(march, phase));
    Column& column = line.add<Column>(1);
    column.expand_width();
    column.set_align(Align::FILL, Align::CENTER);
    Label& head = column.add(words(18, UI::CREAM));
    Label& detail = column.add(words(15, Colour::hex("c9d3e6")));
    shown_.push_back({&head, &detail, nullptr, march.id});
    if (!can_come_home(march)) return;
    Button& home = line.add(UI::button(
        "Домой",
        [this, &panel, id = march.id] {
            const Rect at = panel.on_canvas();
            shell_.guide.recall({id}, {at.left - QUESTION_LEFT, at.top}, false, {});
        },
        16, HOME_WIDTH));
    home.set_min_size({HOME_WIDTH, HOME_HEIGHT});
    home.set_align(Align::FILL, Align::CENTER);
}

void QueueList::recall_all() {
    std::vector<Id> all;
    for (const March& march : shell_.game.marches)
        if (can_come_home(march)) all.push_back(march.id);
    for (const Id id : all) action::recall(shell_.game, id);
}

/// The list scrolls where it is too long; its bar stands beside the rows.
void QueueList::fit(double height) {
    constexpr double LEAST = 70, SCROLL_BAR = 14;
    if (!area_->visible()) return;
    const Control& list = *content_->children().front();
    const double width = std::max(LEAST_WIDTH, list.needed_width());
    double others = 0;
    for (const auto& child : box_.children())
        if (child.get() != area_ && child->visible()) others += child->needed_height(width) + GAP;
    const double needed = list.needed_height(width), room = std::max(LEAST, height - others);
    const double bar = needed > room ? SCROLL_BAR : 0;
    content_->set_margins({0, 0, bar, 0});
    area_->set_min_size({width + bar, std::min(needed, room)});
}
