#include "screens/hud/march_column.h"

#include <algorithm>

#include "base/format.h"
#include "engine/controls.h"
#include "engine/frames.h"
#include "game/march/marches.h"
#include "game/march/status.h"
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
    : box_(box), shell_(shell), counts_(counts), multi_(settings::get(settings::MULTI)) {
    box.listen([this](const InputEvent& event) { return take(event); });
    selected_ = shell.map.selection_changed.connect([this] { follow_selection(); });
}

// What it shows.

std::string MarchColumn::sign(double height) const {
    std::string sign = text::filled("%s|%d", armies_text(shell_.game), static_cast<int>(height));
    for (const March& march : shell_.game.marches)
        sign += text::filled("|%s:%d:%d", march.id.text(), static_cast<int>(ring_kind(march.phase)),
                             static_cast<int>(march.phase));
    return sign;
}

/// Under a finger nothing is moved. One that never leaves is forgotten after a while.
bool MarchColumn::is_busy() const {
    constexpr double LONGEST = 20;
    const auto order = shell_.map.order();
    return (order && order->from_column) || (press_ && frames::now() < press_->since + LONGEST);
}

void MarchColumn::refresh(double height) {
    if (std::string now = sign(height); now != signature_ && !is_busy()) {
        signature_ = std::move(now);
        fill(height);
    }
    for (const Portrait& portrait : portraits_) portrait.box->redraw();
}

void MarchColumn::forget() {
    signature_ = "?";
    portraits_.clear();
    home_ = check_ = nullptr;
    press_.reset();
}

void MarchColumn::fill(double height) {
    box_.clear();
    portraits_.clear();
    home_ = check_ = nullptr;
    if (const std::string head = armies_text(shell_.game); !head.empty()) {
        Label& label = box_.add(UI::outlined(head, 19, Colour::hex("ffe7a8")));
        label.set_text_align(Align::END, Align::CENTER);
        label.on_tap = [this] { shell_.windows.open(window::army); };
    }
    std::vector<Id> armies;
    for (const March& march : shell_.game.marches)
        if (is_army(march) && armies.size() < MOST) armies.push_back(march.id);
    const int others = static_cast<int>(shell_.game.marches.size() - armies.size());
    for (const Id id : armies) add_portrait(id, step_for(height, armies.size(), others));
    if (others > 0) add_more(others);
    if (!armies.empty()) add_buttons();
    follow_selection();
}

void MarchColumn::add_portrait(Id id, double height) {
    constexpr double WIDTH = 100, SIZE = 80, SCOUT = 64;
    const March& march = *rules::march_by_id(shell_.game, id);
    Control& portrait = box_.add(UI::spacer(WIDTH, height));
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
    portraits_.push_back({id, &rings});
}

void MarchColumn::draw_rings(Item& item, Id id) {
    const March* const march = rules::march_by_id(shell_.game, id);
    if (!march) return;
    const MarchPhase phase = rules::shown_phase(shell_.game, *march);
    item.draw_ring(FACE, 39, phase_colour(phase), 6);
    const bool selected = shell_.map.is_selected(id);
    const double share = troops_share(shell_.game, *march, counts_);
    if (share < 0.995) {
        constexpr double TOP = -math::PI / 2;
        constexpr int CORNERS = 48;
        item.draw_ring(FACE, 45, BLACK.with_alpha(0.6F), 4);
        item.draw_arc(FACE, 45, TOP, TOP + math::TAU * std::max(share, 0.02), CORNERS, troops_colour(share),
                      4, true);
    }
    if (selected) item.draw_ring(FACE, 50, GOLD, 3);
    draw_phase_badge(item, {80, 66}, 14, phase);
    if (!selected) return;
    constexpr Vec2 TICK[] = {{12, 10}, {17, 15}, {25, 5}};
    item.draw_circle({18, 10}, 12, Colour::hex("2f9a4a"));
    item.draw_ring({18, 10}, 12, WHITE, 2);
    item.draw_polyline(TICK, WHITE, 3, true);
}

void MarchColumn::add_more(int count) {
    Control& more = box_.add(UI::spacer(100, MORE_HEIGHT));
    more.set_name("col_more");
    more.set_align(Align::END, Align::BEGIN);
    more.on_tap = [this] { shell_.windows.open(window::army); };
    more.set_drawing([text = text::filled("+%d", count)](Item& item, Vec2) {
        item.draw_circle({50, 28}, 26, {0.04F, 0.08F, 0.17F, 0.9F});
        item.draw_ring({50, 28}, 26, UI::EDGE, 2.5);
        item.draw_string(UI::font_body, {24, 36}, text, Item::Align::CENTER, 52, 22, Colour::hex("ffe7a8"));
    });
}

void MarchColumn::add_buttons() {
    constexpr double SIZE = 60, QUESTION_ABOVE = 120, QUESTION_LEFT = 16;
    Column& column = box_.add<Column>(18);
    column.set_name("col_btns");
    column.set_align(Align::END, Align::BEGIN);
    buttons_ = &column;

    Control& holder = column.add(UI::spacer(68, 84));
    holder.set_align(Align::END, Align::BEGIN);
    home_ = &holder.add(command_button("Домой", Colour::hex("b07a1e"), CommandSign::home, SIZE, [this] {
        const std::span<const Id> all = shell_.map.selection();
        if (all.empty()) return;
        const Rect here = box_.on_canvas();
        shell_.guide.recall({all.begin(), all.end()},
                            {here.left - QUESTION_LEFT, here.bottom - QUESTION_ABOVE}, true,
                            [&map = shell_.map] { map.deselect(); });
    }));
    home_->set_name("return_sel");
    home_->set_position({4, 0});
    home_caption_ = &holder.add(UI::outlined("", 13, CAPTION));
    home_caption_->set_text_align(Align::CENTER, Align::CENTER);
    home_caption_->place(Control::TOP, {-8, 62, 8, 82});

    auto box_button = std::make_unique<Button>();
    box_button->set_style(Style{});
    box_button->set_min_size({150, 44});
    box_button->set_halo(true);
    box_button->set_name("multi");
    box_button->on_press = [this] { set_multi(!multi_); };
    box_button->set_drawing([this](Item& item, Vec2) { draw_check(item, multi_); });
    check_ = &column.add(std::move(box_button));
    Label& caption = check_->add(UI::outlined("Несколько", 16, CAPTION));
    caption.set_position({46, 11});
}

void MarchColumn::follow_selection() {
    if (portraits_.empty() || !home_ || !check_) return;
    const std::size_t count = shell_.map.selection().size();
    for (const Portrait& portrait : portraits_) portrait.box->redraw();
    // It keeps its place, and tells a finger there what to do first.
    buttons_->item().set_tint(count > 0 ? WHITE : WHITE.with_alpha(0));
    for (Button* const button : {home_, check_})
        UI::why(*button, count > 0 ? "" : "Сначала выберите отряд — коснитесь его портрета справа вверху");
    home_caption_->set_text(count > 1 ? text::filled("Домой (%d)", count) : "Домой");
}

void MarchColumn::set_multi(bool on) {
    multi_ = on;
    settings::set(settings::MULTI, on);
    shell_.toasts.show(on ? "Несколько: касание портрета добавляет отряд к выбору, повторное — убирает"
                          : "Несколько выключено: касание портрета выбирает один отряд");
    if (check_) check_->redraw();
}

// Fingers on it.

Id MarchColumn::at(Vec2 on_canvas) const {
    for (const Portrait& portrait : portraits_)
        if (portrait.box->shown() && portrait.box->on_canvas().contains(on_canvas)) return portrait.march;
    return {};
}

/// Between the portraits and a little left of them, touches mean the nearest one, and never the map.
bool MarchColumn::take(const InputEvent& event) {
    constexpr double HALF = GAP / 2 + 1;
    if (portraits_.empty() || !portraits_.front().box->shown()) return false;
    if (press_ && event.kind != InputEvent::Kind::PRESS) return take(event, press_->march);
    for (const Portrait& portrait : portraits_) {
        const Rect own = portrait.box->on_canvas();
        if (Rect{own.left - BESIDE, own.top - HALF, own.right, own.bottom + HALF}.contains(event.position))
            return take(event, portrait.march);
    }
    return false;
}

bool MarchColumn::take(const InputEvent& event, Id march) {
    if (!event.pointer()) return false;
    if (event.tap_press()) {
        press_ = {.march = march, .from = event.position, .since = frames::now()};
    } else if (event.kind == InputEvent::Kind::MOVE && event.source == InputEvent::Source::MOUSE) {
        follow(event);
    } else if (event.tap_release()) {
        let_go(event);
    } else if (event.kind == InputEvent::Kind::CANCEL && press_) {
        if (press_->orders) shell_.map.column_order_cancel();
        press_.reset();
    }
    return true;
}

void MarchColumn::follow(const InputEvent& event) {
    constexpr double DRAG = 24;
    if (!press_) return;
    if (!press_->orders && press_->from.x - event.position.x > DRAG)
        press_->orders = shell_.map.column_order_begin(press_->march, event.position);
    else if (press_->orders)
        shell_.map.column_order_move(event.position);
}

void MarchColumn::let_go(const InputEvent& event) {
    constexpr double AROUND = 8;
    const std::optional<Press> ended = std::exchange(press_, {});
    if (!ended) return;
    if (!ended->orders) return tap(ended->march);
    if (box_.on_canvas().grown(AROUND).contains(event.position))
        shell_.map.column_order_cancel();
    else
        shell_.map.column_order_end();
}

void MarchColumn::tap(Id id) {
    constexpr double TWICE_WITHIN = 0.4, NEAR_MIDDLE = 60;
    const March* const march = rules::march_by_id(shell_.game, id);
    if (!march) return;
    const bool twice = std::exchange(last_tapped_, id) == id && frames::now() < last_tap_ + TWICE_WITHIN;
    last_tap_ = frames::now();

    const Vec2 cell = rules::shown_pos(shell_.game, *march);
    if (march->kind == MarchKind::scout || !march->squads.empty()) return shell_.guide.focus_map(cell);
    if (twice) return shell_.map.select_all_column(id);
    const std::span<const Id> now = shell_.map.selection();
    if (multi_ && !now.empty()) {
        std::vector<Id> next(now.begin(), now.end());
        if (std::erase(next, id) == 0) next.push_back(id);
        return shell_.map.select(std::move(next));
    }
    const auto seen = shell_.map.march_vis(id);
    const Vec2 middle = box_.controls()->size() / 2;
    const bool alone = now.size() == 1 && now.front() == id;
    if (alone && seen && seen->distance(middle) < NEAR_MIDDLE && !is_muted(id)) return shell_.map.deselect();
    shell_.guide.focus_map(cell);
    shell_.map.select({id});
}
