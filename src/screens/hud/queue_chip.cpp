#include "screens/hud/queue_chip.h"

#include <algorithm>
#include <limits>

#include "base/format.h"
#include "kit/ui.h"
#include "screens/hud/plaque.h"
#include "screens/shell/outlook.h"
#include "screens/windows/city/list.h"

namespace {

constexpr double LEFT = 14, LIST_BELOW = 54;

Style green() { return UI::box(Colour::hex("3cc34a"), Colour::hex("f0ffe8"), 10, 2, 6); }

/// A part of the speedup's picture.
std::unique_ptr<Image> hourglass() {
    const Texture picture = UI::icon_tex("speedup");
    auto made = UI::image(picture, {32, 32});
    made->set_part(Rect::sized(0.56 * picture.width(), 0.2 * picture.height(), 0.42 * picture.width(),
                               0.74 * picture.height()));
    return made;
}

}  // namespace

void FinishedWork::follow(const std::vector<QueueRow>& rows, double now) {
    constexpr double READY = 30, IN_TIME = 3;  // what ended earlier was called off, or paid for
    OrderedMap<std::string, double> running;
    for (const QueueRow& row : rows) running[row.key()] = now + row.left;
    for (const auto& [key, end] : expected_)
        if (!running.contains(key) && end <= now + IN_TIME) finished_[key] = now;
    expected_ = std::move(running);
    OrderedMap<std::string, double> fresh;
    for (const auto& [key, noticed] : finished_)
        if (noticed + READY >= now) fresh[key] = noticed;
    finished_ = std::move(fresh);
}

QueueChip::QueueChip(Control& root, Shell& shell)
    : shell_(shell),
      chip_(root.add<Panel>(hud_box(UI::EDGE))),
      list_(root.add<ScrollArea>()),
      content_(list_.add<Margins>()) {
    chip_.set_name("queue_chip");
    chip_.set_min_size({300, 48});
    chip_.on_tap = [this] { tap(); };
    chip_.set_visible(false);
    Row& row = chip_.add<Row>(8);
    row.add(hourglass());
    caption_ = &row.add(UI::label("", 18));
    list_.set_name("queue_chip_list");
    list_.set_visible(false);
    place(190, 560);
}

/// The list scrolls where it is too long; its bar stands beside the rows.
void QueueChip::place(double y, double end) {
    constexpr double WIDTH = 300, SCROLL_BAR = 14, LEAST = 60, GAP = 8;
    chip_.set_position({LEFT, y});
    list_.set_position({LEFT, y + LIST_BELOW});
    const double needed = content_.needed_height(WIDTH), room = std::max(LEAST, end - GAP - y - LIST_BELOW);
    const double bar = needed > room ? SCROLL_BAR : 0;
    content_.set_margins({0, 0, bar, 0});
    list_.set_min_size({WIDTH + bar, std::min(needed, room)});
}

std::optional<Rect> QueueChip::area() const {
    if (!chip_.shown()) return {};
    Rect area = chip_.rect();
    if (list_.shown()) area.bottom = list_.rect().bottom;
    return area;
}

void QueueChip::refresh() {
    if (!shell_.outlook.on_map()) {
        chip_.set_visible(false);
        list_.set_visible(false);
        return;
    }
    const std::vector<QueueRow> rows = queue_rows(shell_.game, true);
    finished_.follow(rows, shell_.game.sys_time());
    std::string now = wants_open_ ? "open" : "";
    for (const QueueRow& row : rows) now += "|" + row.key();
    if (std::exchange(signature_, std::move(now)) != signature_) fill(rows);
    dress(rows);
    const bool is_wanted = (!rows.empty() || finished_.size() > 0) && shell_.outlook.is_calm();
    chip_.set_visible(is_wanted);
    list_.set_visible(is_wanted && wants_open_ && !rows.empty());
    for (std::size_t i = 0; i < shown_.size(); ++i) {
        shown_[i].text->set_text(rows[i].line());
        shown_[i].bar->set_value(rows[i].share);
    }
}

void QueueChip::fill(const std::vector<QueueRow>& rows) {
    constexpr double ICON = 40, TEXT = 230;
    content_.clear();
    shown_.clear();
    if (!wants_open_) return;
    Column& column = content_.add<Column>(6);
    for (const QueueRow& row : rows) {
        Panel& panel = column.add<Panel>(hud_box(UI::EDGE));
        panel.set_min_size({300, 0});
        panel.on_tap = [this, kind = row.kind, building = row.building] {
            if (kind == QueueKind::build) return shell_.windows.open(window::building, building);
            shell_.windows.open(window::speedup, kind, building);
        };
        Row& line = panel.add<Row>(8);
        line.add(UI::image(queue_icon(shell_.game, row), {ICON, ICON}));
        Column& texts = line.add<Column>(3);
        texts.set_align(Align::FILL, Align::CENTER);
        Label& head = texts.add(UI::label("", 17));
        head.set_fit(Label::Fit::CUT);
        head.set_min_size({TEXT, 0});
        shown_.push_back({&head, &texts.add(UI::bar(0, 1, TEXT, 8, Colour::hex("6fd0ff")))});
    }
}

void QueueChip::dress(const std::vector<QueueRow>& rows) {
    const bool ready = finished_.size() > 0;
    if (ready) {
        caption_->set_text(text::filled("✔ Готово · %d", finished_.size()));
    } else {
        double nearest = std::numeric_limits<double>::infinity();
        for (const QueueRow& row : rows)
            if (row.left > 0) nearest = std::min(nearest, row.left);
        const std::string time = nearest < 1e9 ? " · " + text::fmt_time(nearest) : "";
        caption_->set_text(text::filled("Очереди · %d%s %s", rows.size(), time, wants_open_ ? "▴" : "▾"));
    }
    if (std::exchange(is_green_, ready) == ready) return;
    caption_->set_colour(ready ? WHITE : UI::CREAM);
    caption_->set_outline({0.04F, 0.22F, 0.06F}, ready ? 6 : 0);
    chip_.set_style(ready ? green() : hud_box(UI::EDGE));
    pulse(ready);
}

void QueueChip::pulse(bool on) {
    constexpr double BRIGHT = 1.35, SECONDS = 0.45;
    const auto shine = [this](double k) {
        const auto light = static_cast<float>(k);
        chip_.item().set_tint({light, light, light});
    };
    shining_.stop();
    shine(1);
    if (!on) return;
    shining_ = Animation()
                   .change(1, BRIGHT, SECONDS, shine, Ease::SINE_IN_OUT)
                   .change(BRIGHT, 1, SECONDS, shine, Ease::SINE_IN_OUT)
                   .repeat();
    shining_.start();
}

void QueueChip::tap() {
    finished_.clear();
    wants_open_ = !wants_open_;
    refresh();
}
