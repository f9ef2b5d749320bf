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
    for (const auto& [key, end] : expected)
        if (!running.contains(key) && end <= now + IN_TIME) finished[key] = now;
    expected = std::move(running);
    OrderedMap<std::string, double> fresh;
    for (const auto& [key, noticed] : finished)
        if (noticed + READY >= now) fresh[key] = noticed;
    finished = std::move(fresh);
}

QueueChip::QueueChip(Control& root, Shell& shell)
    : shell(shell),
      chip(root.add<Panel>(hud_box(UI::EDGE))),
      list(root.add<ScrollArea>()),
      content(list.add<Margins>()) {
    chip.set_name("queue_chip");
    chip.set_min_size({300, 48});
    chip.on_tap = [this] { tap(); };
    chip.set_visible(false);
    Row& row = chip.add<Row>(8);
    row.add(hourglass());
    caption = &row.add(UI::label("Очереди", 18));
    list.set_name("queue_chip_list");
    list.set_visible(false);
    place(190, 560);
}

/// The list scrolls where it is too long; its bar stands beside the rows.
void QueueChip::place(double y, double end) {
    constexpr double WIDTH = 300, SCROLL_BAR = 14, LEAST = 60, GAP = 8;
    chip.set_position({LEFT, y});
    list.set_position({LEFT, y + LIST_BELOW});
    const double needed = content.needed_height(WIDTH), room = std::max(LEAST, end - GAP - y - LIST_BELOW);
    const double bar = needed > room ? SCROLL_BAR : 0;
    content.set_margins({0, 0, bar, 0});
    list.set_min_size({WIDTH + bar, std::min(needed, room)});
}

std::optional<Rect> QueueChip::area() const {
    if (!chip.shown()) return {};
    Rect area = chip.rect();
    if (list.shown()) area.bottom = list.rect().bottom;
    return area;
}

void QueueChip::refresh() {
    if (!shell.outlook.on_map()) {
        chip.set_visible(false);
        list.set_visible(false);
        return;
    }
    const std::vector<QueueRow> rows = queue_rows(shell.game, true);
    finished.follow(rows, shell.game.sys_time());
    std::string now = wants_open ? "open" : "";
    for (const QueueRow& row : rows) now += "|" + row.key();
    if (std::exchange(signature, std::move(now)) != signature) fill(rows);
    dress(rows);
    const bool is_wanted = (!rows.empty() || finished.size() > 0) && shell.outlook.is_calm();
    chip.set_visible(is_wanted);
    list.set_visible(is_wanted && wants_open && !rows.empty());
    for (std::size_t i = 0; i < shown.size(); ++i) {
        shown[i].text->set_text(rows[i].line());
        shown[i].bar->set_value(rows[i].share);
    }
}

void QueueChip::fill(const std::vector<QueueRow>& rows) {
    constexpr double ICON = 40, TEXT = 230;
    content.clear();
    shown.clear();
    if (!wants_open) return;
    Column& column = content.add<Column>(6);
    for (const QueueRow& row : rows) {
        Panel& panel = column.add<Panel>(hud_box(UI::EDGE));
        panel.set_min_size({300, 0});
        panel.on_tap = [this, kind = row.kind, building = row.building] {
            if (kind == QueueKind::build) return shell.windows.open(window::building, building);
            shell.windows.open(window::speedup, kind, building);
        };
        Row& line = panel.add<Row>(8);
        line.add(UI::image(queue_icon(shell.game, row), {ICON, ICON}));
        Column& texts = line.add<Column>(3);
        texts.set_align(Align::FILL, Align::CENTER);
        Label& head = texts.add(UI::label("", 17));
        head.set_fit(Label::Fit::CUT);
        head.set_min_size({TEXT, 0});
        shown.push_back({&head, &texts.add(UI::bar(0, 1, TEXT, 8, Colour::hex("6fd0ff")))});
    }
}

void QueueChip::dress(const std::vector<QueueRow>& rows) {
    const bool ready = finished.size() > 0;
    if (ready) {
        caption->set_text(text::filled("✔ Готово · %d", finished.size()));
    } else {
        double nearest = std::numeric_limits<double>::infinity();
        for (const QueueRow& row : rows)
            if (row.left > 0) nearest = std::min(nearest, row.left);
        const std::string time = nearest < 1e9 ? " · " + text::fmt_time(nearest) : "";
        caption->set_text(text::filled("Очереди · %d%s %s", rows.size(), time, wants_open ? "▴" : "▾"));
    }
    if (std::exchange(is_green, ready) == ready) return;
    caption->set_colour(ready ? WHITE : UI::CREAM);
    caption->set_outline({0.04F, 0.22F, 0.06F}, ready ? 6 : 0);
    chip.set_style(ready ? green() : hud_box(UI::EDGE));
    pulse(ready);
}

void QueueChip::pulse(bool on) {
    constexpr double BRIGHT = 1.35, SECONDS = 0.45;
    const auto shine = [this](double k) {
        const auto light = static_cast<float>(k);
        chip.item().set_tint({light, light, light});
    };
    shining.stop();
    shine(1);
    if (!on) return;
    shining = Animation()
                  .change(1, BRIGHT, SECONDS, shine, Ease::SINE_IN_OUT)
                  .change(BRIGHT, 1, SECONDS, shine, Ease::SINE_IN_OUT)
                  .repeat();
    shining.start();
}

void QueueChip::tap() {
    finished.clear();
    wants_open = !wants_open;
    refresh();
}
