#include "screens/hud/action_ring.h"

#include "base/format.h"
#include "engine/controls.h"
#include "game/march/actions.h"
#include "game/march/marches.h"
#include "game/march/reports.h"
#include "game/march/status.h"
#include "kit/ui.h"
#include "mapview/kingdom_map.h"
#include "screens/shell/guide.h"
#include "screens/shell/outlook.h"
#include "screens/shell/popup.h"
#include "screens/shell/safe_area.h"
#include "screens/windows/army/list.h"

namespace {

constexpr Colour BLUE = Colour::hex("3b4f8f"), RED = Colour::hex("a8322a"), OCHRE = Colour::hex("b07a1e");

Control& add_hint(Control& layer) {
    constexpr double FROM_BOTTOM = 120;
    Panel& hint = layer.add<Panel>(UI::box(BLACK.with_alpha(0.55F), CLEAR, 18, 0, 10));
    hint.set_name("order_hint");
    hint.set_input(Control::Input::IGNORE);
    hint.place(Control::BOTTOM_CENTER, {0, -FROM_BOTTOM, 0, -FROM_BOTTOM});
    hint.set_growth(Align::CENTER, Align::END);
    hint.add(UI::label("Второй палец — отмена", 22, Colour::hex("fff1cf")));
    hint.set_visible(false);
    return hint;
}

void set_place(Control& control, const Rect& rect) {
    control.place(Control::TOP_LEFT, {rect.left, rect.top, rect.right, rect.bottom});
}

}  // namespace

RingKind ring_kind(MarchPhase phase) {
    switch (phase) {
        case MarchPhase::fight:
        case MarchPhase::fight_join:
            return RingKind::fight;
        case MarchPhase::garrison:
        case MarchPhase::work:
        case MarchPhase::idle:
            return RingKind::stay;
        case MarchPhase::back:
            return RingKind::back;
        case MarchPhase::out:
        case MarchPhase::rally:
        case MarchPhase::srv:
            break;
    }
    return RingKind::march;
}

ActionRing::ActionRing(Control& layer, Shell& shell)
    : shell_(shell),
      tail_(layer.add<Control>()),
      backing_(layer.add<Panel>(UI::box(BLACK.with_alpha(0.45F), CLEAR, 22, 0, 0))),
      ring_(layer.add<Control>()),
      hint_(add_hint(layer)) {
    ring_.set_name("ring");
    backing_.set_input(Control::Input::IGNORE);
    for (Control* const whole : {&tail_, &ring_}) whole->place(Control::FULL);
    tail_.set_drawing([this](Item& item, Vec2) {
        item.draw_line(tail_ends_.first, tail_ends_.second, {1, 0.88F, 0.54F, 0.85F}, 2, true);
    });
    changed_ = shell.map.selection_changed.connect([this] {
        signature_.clear();
        muted_ = {};
    });
}

const March* ActionRing::selected() const {
    const std::span<const Id> all = shell_.map.selection();
    if (!shell_.outlook.on_map() || all.empty() || shell_.windows.is_open() || shell_.popup.shown() ||
        shell_.map.order() || shell_.map.zoom_level() >= KingdomMap::WHOLE)
        return nullptr;
    const March* const march = rules::march_by_id(shell_.game, all.front());
    const bool commands = march && march->kind != MarchKind::scout && march->squads.empty();
    return commands && march->id != muted_ ? march : nullptr;
}

void ActionRing::update() {
    const auto order = shell_.map.order();
    hint_.set_visible(shell_.outlook.on_map() && order && !order->from_home);
    const March* const march = selected();
    if (!march) {
        signature_.clear();
        return show({});
    }
    const RingKind kind = ring_kind(rules::shown_phase(shell_.game, *march));
    std::string now =
        text::filled("%s:%d:%d", march->id.text(), static_cast<int>(kind), shell_.map.selection().size());
    if (std::exchange(signature_, std::move(now)) != signature_) fill(*march);
    show(find_place(*march));
}

void ActionRing::fill(const March& march) {
    const std::span<const Id> selection = shell_.map.selection();
    commanded_.assign(selection.begin(), selection.end());
    memory_.step.reset();
    ring_.clear();
    boxes_.clear();
    const std::string count = commanded_.size() > 1 ? text::filled(" (%d)", commanded_.size()) : "";
    const auto add_stop = [&] {
        if (!rules::can_halt(march) || rules::watched_second(shell_.game, march)) return;
        add("Стоп" + count, RED, CommandSign::stop, [this] {
            for (const Id id : std::vector(commanded_)) action::halt(shell_.game, id);
            signature_.clear();
        });
    };
    const auto add_home = [&] {
        add("Домой" + count, OCHRE, CommandSign::home,
            [this] { shell_.guide.recall(commanded_, {}, false, [&map = shell_.map] { map.deselect(); }); });
    };

    add("Инфо", BLUE, CommandSign::info,
        [this] { shell_.windows.open(window::march_card, commanded_.front()); });
    switch (ring_kind(march.phase)) {
        case RingKind::fight:
            add("Отступить" + count, RED, CommandSign::retreat, [this] {
                for (const Id id : std::vector(commanded_)) action::retreat(shell_.game, id);
                shell_.map.deselect();
            });
            break;
        case RingKind::stay:
            add_home();
            break;
        case RingKind::back:
            add_stop();
            break;
        case RingKind::march:
            add_stop();
            add_home();
            break;
    }
}

void ActionRing::add(const std::string& caption, const Colour& colour, CommandSign sign,
                     Callback<void()> action) {
    constexpr double SIZE = 2 * ring_layout::RADIUS, CAPTION_FROM = 66, CAPTION_HEIGHT = 22;
    Control& box = ring_.add(UI::spacer(ring_layout::BOX.x, ring_layout::BOX.y));
    box.add(command_button(caption, colour, sign, SIZE, std::move(action)))
        .set_position({(ring_layout::BOX.x - SIZE) / 2, 0});
    Label& label = box.add(UI::outlined(caption, 16, Colour::hex("fff1cf")));
    label.set_text_align(Align::CENTER, Align::CENTER);
    label.place(Control::TOP, {0, CAPTION_FROM, 0, CAPTION_FROM + CAPTION_HEIGHT});
    boxes_.push_back(&box);
}

std::optional<ring_layout::Place> ActionRing::find_place(const March& march) {
    const auto seen = shell_.map.march_vis(march.id);
    if (!seen) return {};
    const Vec2 screen = shell_.hud.controls()->size();
    const Rect hud = shell_.hud.on_canvas();
    const ring_layout::Scene scene{
        .army = *seen,
        .buttons = static_cast<int>(boxes_.size()),
        .zoom = shell_.map.zoom(),
        .screen = screen,
        .margins = {std::max(24.0, hud.left), std::max(120.0, hud.top), std::max(24.0, screen.x - hud.right),
                    std::max(110.0, screen.y - hud.bottom)},
        .taken = taken(),
        .plate = shell_.map.selected_plate(),
        .fights = ring_kind(rules::shown_phase(shell_.game, march)) == RingKind::fight,
        .plates = shell_.map.plates()};
    return ring_layout::place(scene, memory_);
}

std::vector<Rect> ActionRing::taken() const {
    constexpr double AROUND = 6;
    std::vector<Rect> taken;
    const auto add = [&taken](const Control* part) {
        if (part && part->shown()) taken.push_back(part->on_canvas().grown(AROUND));
    };
    for (const char* const name : {"zoom_box", "switch_btn", "quest_box", "chapter_box", "queue_chip",
                                   "queue_chip_list", "nav_bottom", "builder_btn", "chat_bar", "minimap"})
        add(shell_.hud.find(name));
    if (const Control* const column = shell_.hud.find("queue_box"))
        for (const auto& child : column->children()) add(child.get());
    return taken;
}

void ActionRing::show(const std::optional<ring_layout::Place>& place) {
    ring_.set_visible(place.has_value());
    backing_.set_visible(place.has_value());
    tail_.set_visible(place && place->tail);
    if (!place) return;
    for (std::size_t i = 0; i < boxes_.size(); ++i)
        boxes_[i]->set_position(
            {place->row.left + ring_layout::BOX.x * static_cast<double>(i), place->row.top});
    set_place(backing_, place->backing());
    shell_.map.fade(place->row);
    if (place->tail && std::exchange(tail_ends_, *place->tail) != tail_ends_) tail_.redraw();
}
