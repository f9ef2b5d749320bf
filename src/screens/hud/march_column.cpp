#include "screens/hud/march_column.h"

#include <algorithm>

#include "base/format.h"
#include "engine/controls.h"
#include "engine/frames.h"
#include "game/march/marches.h"
#include "game/march/position.h"
#include "kit/settings.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/hud/action_ring.h"
#include "screens/hud/queue_list.h"
#include "screens/shell/guide.h"
#include "screens/shell/toasts.h"
#include "screens/windows/army/list.h"

namespace {

constexpr std::size_t MOST = 5;
constexpr double GAP = 6, BESIDE = 20;  ///< around the portraits, touches still mean them
constexpr double LEAST_STEP = 64, MOST_STEP = 92, MORE_HEIGHT = 56;
constexpr Colour GOLD = Colour::hex("ffe08a"), CAPTION = Colour::hex("fff1cf"), RIM = Colour::hex("f3d27a");
constexpr Vec2 FACE{50, 40};  ///< its middle within a portrait's box

bool is_army(const March& march) { return march.kind != MarchKind::scout && march.kind != MarchKind::cart; }

/// Its whole height is needed, whatever else stands in the column.
double step_for(double height, std::size_t shown, int others) {
    constexpr double HEAD_AND_BUTTONS = 30 + 154;
    const double free = height - HEAD_AND_BUTTONS - (others > 0 ? MORE_HEIGHT + GAP : 0) -
                        GAP * static_cast<double>(shown + 2);
    return math::clamp(free / std::max(1.0, static_cast<double>(shown)), LEAST_STEP, MOST_STEP);
}

void draw_check(Item& item, bool on) {
    item.draw_rect(Rect::sized(4, 4, 140, 36), {0.04F, 0.08F, 0.17F, 0.75F});
    const Rect square = Rect::sized(10, 8, 28, 28);
    item.draw_rect(square, Colour::hex("1b2a4a"));
    item.draw_rect_outline(square, on ? RIM : WHITE, 3);
    constexpr Vec2 TICK[] = {{14, 22}, {22, 30}, {35, 13}};
    if (on) item.draw_polyline(TICK, UI::GREEN, 4, true);
}

}  // namespace

double troops_share(const GameState& game, const March& march, FightCounts& counts) {
    const double whole = march.initial > 0 ? march.initial : army_size(march.troops);
    return math::clamp(counts.soldiers(game, march) / std::max(1.0, whole), 0, 1);
}

Colour troops_colour(double share) {
    return Colour::hex(share > 0.7 ? "6fd36a" : share > 0.4 ? "ffd65a" : "ff6a5a");
}

MarchColumn::MarchColumn(Control& box, Shell& shell, FightCounts& counts)
    : box(box), shell(shell), counts(counts), multi(settings::get(settings::MULTI)) {
    box.listen([this](const InputEvent& event) { return take(event); });
    selected = shell.map.selection_changed.connect([this] { follow_selection(); });
}

// What it shows.

std::string MarchColumn::sign(double height) const {
    std::string sign = text::filled("%s|%d", armies_text(shell.game), static_cast<int>(height));
    for (const March& march : shell.game.marches)
        sign += text::filled("|%s:%d:%d", march.id.text(), static_cast<int>(ring_kind(march.phase)),
                             static_cast<int>(march.phase));
    return sign;
}

/// Under a finger nothing is moved. One that never leaves is forgotten after a while.
bool MarchColumn::is_busy() const {
    constexpr double LONGEST = 20;
    const auto order = shell.map.order();
    return (order && order->from_column) || (press && frames::now() < press->since + LONGEST);
}

void MarchColumn::refresh(double height) {
    if (std::string now = sign(height); now != signature && !is_busy()) {
        signature = std::move(now);
        fill(height);
    }
    for (const Portrait& portrait : portraits) portrait.box->redraw();
}

void MarchColumn::forget() {
    signature = "?";
    portraits.clear();
    home = check = nullptr;
    press.reset();
}

void MarchColumn::fill(double height) {
    box.clear();
    portraits.clear();
    home = check = nullptr;
    if (const std::string head = armies_text(shell.game); !head.empty()) {
        Label& label = box.add(UI::outlined(head, 19, Colour::hex("ffe7a8")));
        label.set_text_align(Align::END, Align::CENTER);
        label.on_tap = [this] { shell.windows.open(window::army); };
    }
    std::vector<Id> armies;
    for (const March& march : shell.game.marches)
        if (is_army(march) && armies.size() < MOST) armies.push_back(march.id);
    const int others = static_cast<int>(shell.game.marches.size() - armies.size());
    for (const Id id : armies) add_portrait(id, step_for(height, armies.size(), others));
    if (others > 0) add_more(others);
    if (!armies.empty()) add_buttons();
    follow_selection();
}

void MarchColumn::add_portrait(Id id, double height) {
    constexpr double WIDTH = 100, SIZE = 80, SCOUT = 64;
    const March& march = *rules::march_by_id(shell.game, id);
    Control& portrait = box.add(UI::spacer(WIDTH, height));
    portrait.set_name("slot_" + std::string(id.text()));
    portrait.set_align(Align::END, Align::BEGIN);
    if (march.hero.empty())
        portrait.add(UI::image(UI::tex("assets/sprites/ui/m_scout.png"), {SCOUT, SCOUT}))
            .set_position({18, 8});
    else
        portrait.add(UI::portrait(UI::face_tex(march.hero.text()), SIZE)).set_position({10, 0});
    Control& rings = portrait.add<Control>();
    rings.place(Control::FULL);
    rings.set_drawing([this, id](Item& item, Vec2) { draw_rings(item, id); });
    portrait.listen([this, id](const InputEvent& event) { return take(event, id); });
    portraits.push_back({id, &rings});
}

void MarchColumn::draw_rings(Item& item, Id id) {
    const March* const march = rules::march_by_id(shell.game, id);
    if (!march) return;
    item.draw_ring(FACE, 39, phase_colour(march->phase), 6);
    const bool selected = shell.map.is_selected(id);
    const double share = troops_share(shell.game, *march, counts);
    if (share < 0.995) {
        constexpr double TOP = -math::PI / 2;
        constexpr int CORNERS = 48;
        item.draw_ring(FACE, 45, BLACK.with_alpha(0.6F), 4);
        item.draw_arc(FACE, 45, TOP, TOP + math::TAU * std::max(share, 0.02), CORNERS, troops_colour(share),
                      4, true);
    }
    if (selected) item.draw_ring(FACE, 50, GOLD, 3);
    draw_phase_badge(item, {80, 66}, 14, march->phase);
    if (!selected) return;
    constexpr Vec2 TICK[] = {{12, 10}, {17, 15}, {25, 5}};
    item.draw_circle({18, 10}, 12, Colour::hex("2f9a4a"));
    item.draw_ring({18, 10}, 12, WHITE, 2);
    item.draw_polyline(TICK, WHITE, 3, true);
}

void MarchColumn::add_more(int count) {
    Control& more = box.add(UI::spacer(100, MORE_HEIGHT));
    more.set_name("col_more");
    more.set_align(Align::END, Align::BEGIN);
    more.on_tap = [this] { shell.windows.open(window::army); };
    more.set_drawing([text = text::filled("+%d", count)](Item& item, Vec2) {
        item.draw_circle({50, 28}, 26, {0.04F, 0.08F, 0.17F, 0.9F});
        item.draw_ring({50, 28}, 26, UI::EDGE, 2.5);
        item.draw_string(UI::font_body, {24, 36}, text, Item::Align::CENTER, 52, 22, Colour::hex("ffe7a8"));
    });
}

void MarchColumn::add_buttons() {
    constexpr double SIZE = 60, QUESTION_ABOVE = 120, QUESTION_LEFT = 16;
    Column& column = box.add<Column>(18);
    column.set_name("col_btns");
    column.set_align(Align::END, Align::BEGIN);
    buttons = &column;

    Control& holder = column.add(UI::spacer(68, 84));
    holder.set_align(Align::END, Align::BEGIN);
    home = &holder.add(command_button("Домой", Colour::hex("b07a1e"), CommandSign::home, SIZE, [this] {
        const std::span<const Id> all = shell.map.selection();
        if (all.empty()) return;
        const Rect here = box.on_canvas();
        shell.guide.recall({all.begin(), all.end()},
                           {here.left - QUESTION_LEFT, here.bottom - QUESTION_ABOVE}, true,
                           [&map = shell.map] { map.deselect(); });
    }));
    home->set_name("return_sel");
    home->set_position({4, 0});
    home_caption = &holder.add(UI::outlined("Домой", 13, CAPTION));
    home_caption->set_text_align(Align::CENTER, Align::CENTER);
    home_caption->place(Control::TOP, {-8, 62, 8, 82});

    auto box_button = std::make_unique<Button>();
    box_button->set_style(Style{});
    box_button->set_min_size({150, 44});
    box_button->set_halo(true);
    box_button->set_name("multi");
    box_button->on_press = [this] { set_multi(!multi); };
    box_button->set_drawing([this](Item& item, Vec2) { draw_check(item, multi); });
    check = &column.add(std::move(box_button));
    Label& caption = check->add(UI::outlined("Несколько", 16, CAPTION));
    caption.set_position({46, 11});
}

void MarchColumn::follow_selection() {
    if (portraits.empty() || !home || !check) return;
    const std::size_t count = shell.map.selection().size();
    for (const Portrait& portrait : portraits) portrait.box->redraw();
    // It keeps its place, and tells a finger there what to do first.
    buttons->item().set_tint(count > 0 ? WHITE : WHITE.with_alpha(0));
    for (Button* const button : {home, check})
        UI::why(*button, count > 0 ? "" : "Сначала выберите отряд — коснитесь его портрета справа вверху");
    home_caption->set_text(count > 1 ? text::filled("Домой (%d)", count) : "Домой");
}

void MarchColumn::set_multi(bool on) {
    multi = on;
    settings::set(settings::MULTI, on);
    shell.toasts.show(on ? "Несколько: касание портрета добавляет отряд к выбору, повторное — убирает"
                         : "Несколько выключено: касание портрета выбирает один отряд");
    if (check) check->redraw();
}

// Fingers on it.

Id MarchColumn::at(Vec2 on_canvas) const {
    for (const Portrait& portrait : portraits)
        if (portrait.box->shown() && portrait.box->on_canvas().contains(on_canvas)) return portrait.march;
    return {};
}

/// Between the portraits and a little left of them, touches mean the nearest one, and never the map.
bool MarchColumn::take(const InputEvent& event) {
    constexpr double HALF = GAP / 2 + 1;
    if (portraits.empty() || !portraits.front().box->shown()) return false;
    if (press && event.kind != InputEvent::Kind::PRESS) return take(event, press->march);
    for (const Portrait& portrait : portraits) {
        const Rect own = portrait.box->on_canvas();
        if (Rect{own.left - BESIDE, own.top - HALF, own.right, own.bottom + HALF}.contains(event.position))
            return take(event, portrait.march);
    }
    return false;
}

bool MarchColumn::take(const InputEvent& event, Id march) {
    if (!event.pointer()) return false;
    if (event.tap_press()) {
        press = {.march = march, .from = event.position, .since = frames::now()};
    } else if (event.kind == InputEvent::Kind::MOVE && event.source == InputEvent::Source::MOUSE) {
        follow(event);
    } else if (event.tap_release()) {
        let_go(event);
    } else if (event.kind == InputEvent::Kind::CANCEL && press) {
        if (press->orders) shell.map.column_order_cancel();
        press.reset();
    }
    return true;
}

void MarchColumn::follow(const InputEvent& event) {
    constexpr double DRAG = 24;
    if (!press) return;
    if (!press->orders && press->from.x - event.position.x > DRAG)
        press->orders = shell.map.column_order_begin(press->march, event.position);
    else if (press->orders)
        shell.map.column_order_move(event.position);
}

void MarchColumn::let_go(const InputEvent& event) {
    constexpr double AROUND = 8;
    const std::optional<Press> ended = std::exchange(press, {});
    if (!ended) return;
    if (!ended->orders) return tap(ended->march);
    if (box.on_canvas().grown(AROUND).contains(event.position))
        shell.map.column_order_cancel();
    else
        shell.map.column_order_end();
}

void MarchColumn::tap(Id id) {
    constexpr double TWICE_WITHIN = 0.4, NEAR_MIDDLE = 60;
    const March* const march = rules::march_by_id(shell.game, id);
    if (!march) return;
    const bool twice = std::exchange(last_tapped, id) == id && frames::now() < last_tap + TWICE_WITHIN;
    last_tap = frames::now();

    const Vec2 cell = rules::march_pos(shell.game, *march);
    if (march->kind == MarchKind::scout || !march->squads.empty()) return shell.guide.focus_map(cell);
    if (twice) return shell.map.select_all_column(id);
    const std::span<const Id> now = shell.map.selection();
    if (multi && !now.empty()) {
        std::vector<Id> next(now.begin(), now.end());
        if (std::erase(next, id) == 0) next.push_back(id);
        return shell.map.select(std::move(next));
    }
    const auto seen = shell.map.march_vis(id);
    const Vec2 middle = box.controls()->size() / 2;
    const bool alone = now.size() == 1 && now.front() == id;
    if (alone && seen && seen->distance(middle) < NEAR_MIDDLE && !is_muted(id)) return shell.map.deselect();
    shell.guide.focus_map(cell);
    shell.map.select({id});
}
