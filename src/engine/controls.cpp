#include "engine/controls.h"

#include <algorithm>
#include <utility>

#include "engine/containers.h"
#include "engine/controls_parts.h"
#include "engine/label.h"

namespace {

/// Seconds for which the mouse rests before it is told more.
constexpr double TOOLTIP_AFTER = 0.5;
constexpr int TOOLTIP_DEPTH = 100;
constexpr Vec2 TOOLTIP_OFFSET{14, 18};

}  // namespace

Controls::Controls(Canvas& canvas) : parts(new Parts{*this, canvas}) {}

Controls::~Controls() {
    while (!parts->layers.empty()) parts->layers.back().control->remove();
    let_go_of_removed_controls();
}

Control& Controls::add_layer(int depth) {
    const auto above = std::find_if(parts->layers.begin(), parts->layers.end(),
                                    [depth](const Parts::Layer& layer) { return layer.depth > depth; });
    std::unique_ptr<Control> layer(new Control(parts->canvas.add_layer(depth)));
    Control& added = *parts->layers.insert(above, {depth, std::move(layer)})->control;
    added.enter(this);
    return added;
}

std::unique_ptr<Control> Controls::take_layer(Control& layer) {
    const auto place = std::find_if(parts->layers.begin(), parts->layers.end(),
                                    [&](const Parts::Layer& held) { return held.control.get() == &layer; });
    std::unique_ptr<Control> taken = std::move(place->control);
    parts->layers.erase(place);
    taken->item().set_parent(nullptr);
    taken->enter(nullptr);
    return taken;
}

void Controls::set_theme(std::shared_ptr<const Theme> theme) {
    parts->theme = std::move(theme);
    for (const Parts::Layer& layer : parts->layers)
        for (Control* control : layer.control->all()) control->renew_look();
}

const Theme& Controls::theme() const { return *parts->theme; }
double Controls::now() const { return parts->now; }
Vec2 Controls::size() const { return parts->size; }

Control* Controls::at(Vec2 on_canvas) const {
    parts->lay_out();
    for (auto layer = parts->layers.rbegin(); layer != parts->layers.rend(); ++layer)
        if (Control* const met = layer->control->met_by(on_canvas)) return met;
    return nullptr;
}

void Controls::animate(Control& control) {
    for (const Handle<Control>& held : parts->animated)
        if (held.get() == &control) return;
    parts->animated.emplace_back(control);
}

void Controls::update(double now) {
    const double before = std::exchange(parts->now, now);
    parts->tick(before == 0 ? 0 : now - before);
    if (parts->has_focus && !(focused() && focused()->shown())) focus(nullptr);
    parts->show_tooltip();

    parts->lay_out();
    if (parts->size != parts->canvas.size()) {
        parts->size = parts->canvas.size();
        parts->lay_out();
        resized();
        parts->lay_out();
    }
    let_go_of_removed_controls();
}

void Controls::Parts::lay_out() {
    for (std::size_t i = 0; i < layers.size(); ++i) Control::put(*layers[i].control, {0, 0, size.x, size.y});
}

void Controls::Parts::tick(double seconds) {
    // Who is animated may animate others, from the next frame on.
    const std::vector<Handle<Control>> running = std::exchange(animated, {});
    for (const Handle<Control>& control : running)
        if (control && control->tree && control->tick(seconds)) owner.animate(*control);
}

void Controls::Parts::show_tooltip() {
    if (tooltip || !under_mouse || now - mouse_rests_since < TOOLTIP_AFTER) return;
    const Control* told = under_mouse.get();
    while (told && told->tip.empty()) told = told->above;
    if (!told) return;

    Control& layer = owner.add_layer(TOOLTIP_DEPTH);
    tooltip = layer;
    Panel& panel = layer.add<Panel>(theme->tooltip.style);
    panel.set_input(Control::Input::IGNORE);
    panel.add<Label>(told->tip).set_colour(theme->tooltip.text);
    const Vec2 least{panel.needed_width(), panel.needed_height(panel.needed_width())};
    panel.set_position({std::min(mouse.x + TOOLTIP_OFFSET.x, size.x - least.x),
                        std::min(mouse.y + TOOLTIP_OFFSET.y, size.y - least.y)});
}
