/*
 * Holds the layers of the interface in order of depth and brings them up to date in update. That
 * lays them out, follows the canvas size, lets controls tell of new sizes for a limited number of
 * rounds, and frees removed controls last. A point is looked up from the highest layer down, after
 * which a control with a halo close by may take precedence. The lists of sized controls and halos
 * hold handles that controls add themselves and that are swept here when used.
 */
#include "engine/controls.h"

#include <algorithm>
#include <utility>

#include "engine/containers.h"
#include "engine/controls_parts.h"
#include "engine/frames.h"
#include "engine/label.h"

namespace {

/// Seconds for which the mouse rests before it is told more.
constexpr double TOOLTIP_AFTER = 0.5;
constexpr int TOOLTIP_DEPTH = 100;
constexpr Vec2 TOOLTIP_OFFSET{14, 18};
/// How often sizes that follow each other settle in one frame. Who still changes goes on in the next.
constexpr int SIZE_ROUNDS = 8;

}  // namespace

Controls::Controls(Canvas& canvas) : parts_(new Parts{*this, canvas}) {}

Controls::~Controls() {
    while (!parts_->layers.empty()) parts_->layers.back().control->remove();
    // Freed here, while parts_ still exists, and not left for the next tree.
    Control::free_removed();
}

Canvas& Controls::canvas() const { return parts_->canvas; }

Control& Controls::add_layer(int depth) {
    // Finds the first deeper layer, so a new one comes above others of equal depth: 10 added to 0,
    // 10, 20 goes just before 20.
    const auto above = std::find_if(parts_->layers.begin(), parts_->layers.end(),
                                    [depth](const Parts::Layer& layer) { return layer.depth > depth; });
    // Written with new because this constructor is private, and make_unique is no friend of
    // Control.
    std::unique_ptr<Control> layer(new Control(parts_->canvas.add_layer(depth)));
    Control& added = *parts_->layers.insert(above, {depth, std::move(layer)})->control;
    added.enter(this);
    return added;
}

std::vector<Control*> Controls::layers() const {
    std::vector<Control*> all;
    for (const Parts::Layer& layer : parts_->layers) all.push_back(layer.control.get());
    return all;
}

std::unique_ptr<Control> Controls::take_layer(Control& layer) {
    // The layer has to be one of this tree, as the result is used unchecked.
    const auto place = std::find_if(parts_->layers.begin(), parts_->layers.end(),
                                    [&](const Parts::Layer& held) { return held.control.get() == &layer; });
    std::unique_ptr<Control> taken = std::move(place->control);
    parts_->layers.erase(place);
    taken->item().set_parent(nullptr);
    taken->enter(nullptr);
    return taken;
}

void Controls::set_theme(std::shared_ptr<const Theme> theme) {
    parts_->theme = std::move(theme);
    for (const Parts::Layer& layer : parts_->layers)
        for (Control* control : layer.control->all()) control->renew_look();
}

const Theme& Controls::theme() const { return *parts_->theme; }
Vec2 Controls::size() const { return parts_->size; }

Control* Controls::at(Vec2 on_canvas) const {
    // met_by works with the sizes last arranged, so pending changes are laid out first.
    parts_->lay_out();
    Control* met = nullptr;
    for (auto layer = parts_->layers.rbegin(); layer != parts_->layers.rend() && !met; ++layer)
        met = layer->control->met_by(on_canvas);
    Control* const beside = halo > 0 ? parts_->by_halo(on_canvas, met) : nullptr;
    return beside ? beside : met;
}

Control* Controls::Parts::by_halo(Vec2 point, Control* met) {
    // Handles stay behind when a control is removed, changes trees or gives up its halo, and are
    // dropped here.
    std::erase_if(with_halo, [this](const Handle<Control>& held) {
        return !held || held->tree_ != &owner || !held->has_halo_;
    });
    if (met && met->has_halo_) return nullptr;
    Control* nearest = nullptr;
    double least = 0;
    for (const Handle<Control>& held : with_halo) {
        // What takes input keeps it, except from what it holds itself.
        if (!held->shown() || (met && !held->inside(*met))) continue;
        const Rect area = held->on_canvas();
        const Vec2 way = point - area.center();
        // The reach is counted from the centre: with a halo of 40, a control 20 wide is found up
        // to 20 to each side, 10 beyond its edge.
        if (std::abs(way.x) > std::max(area.width(), owner.halo) / 2 ||
            std::abs(way.y) > std::max(area.height(), owner.halo) / 2)
            continue;
        // At equal distance the one listed first stays.
        if (nearest && way.length() >= least) continue;
        nearest = held.get();
        least = way.length();
    }
    return nearest;
}

void Controls::update() {
    // has_focus may still be set when the focused control is gone or hidden; this is where that is
    // noticed.
    if (parts_->has_focus && !(focused() && focused()->shown())) focus(nullptr);
    parts_->lay_out();
    if (parts_->size != parts_->canvas.size()) {
        parts_->size = parts_->canvas.size();
        // Laid out before resized, so that it meets the new sizes, and again after it for whatever
        // it changed.
        parts_->lay_out();
        resized();
        parts_->lay_out();
    }
    for (int i = 0; i < SIZE_ROUNDS && parts_->tell_sizes(); ++i) parts_->lay_out();
    parts_->make_room_for_keyboard();
    // Last, so that controls removed by callbacks during this update live until those have
    // returned.
    Control::free_removed();
}

// A rise of 200 at 800 by 600 gives a top of -200 and a bottom of 400: the layer moves up, but
// keeps its height and needs no new layout.
void Controls::Parts::lay_out() {
    for (std::size_t i = 0; i < layers.size(); ++i)
        Control::put(*layers[i].control, {0, -layers[i].rise, size.x, size.y - layers[i].rise});
}

bool Controls::Parts::tell_sizes() {
    bool told = false;
    // Goes by index because a listener may call size_changed on another control, which appends to
    // this list. Dead entries are blanked here and erased only after the loop.
    for (std::size_t i = 0; i < sized.size(); ++i) {
        Control* const control = sized[i].get();
        if (control && control->tree_ == &owner)
            told |= control->tell_size();
        else
            sized[i] = {};
    }
    std::erase_if(sized, [](const Handle<Control>& control) { return !control; });
    return told;
}

Task<> Controls::Parts::tell(Vec2 position) {
    co_await frames::after(TOOLTIP_AFTER);
    // Read after the wait, so what counts is the control under the mouse by then; the nearest one
    // upwards with a text speaks for it.
    const Control* told = under_mouse.get();
    while (told && told->tip_.empty()) told = told->above_;
    if (told) show_tooltip(told->tip_, position);
}

void Controls::Parts::show_tooltip(const std::string& text, Vec2 position) {
    Control& layer = owner.add_layer(TOOLTIP_DEPTH);
    tooltip = layer;
    Panel& panel = layer.add<Panel>(theme->tooltip.style);
    // Keeps the tooltip from being met by the mouse itself.
    panel.set_input(Control::Input::IGNORE);
    panel.add<Label>(text).set_colour(theme->tooltip.text);
    // Asking for the size lays out the panel, so the label has to be in it already. With a room of
    // 800 left, a mouse at 900 gives 800 instead of 914.
    const Vec2 room = size - panel.size();
    panel.set_position(
        {std::min(position.x + TOOLTIP_OFFSET.x, room.x), std::min(position.y + TOOLTIP_OFFSET.y, room.y)});
}
