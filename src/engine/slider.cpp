#include "engine/slider.h"

#include <algorithm>

#include "base/math.h"

namespace {

/// The filled part of a bar. As long as it is narrower than its round ends, it lies between them.
Rect filled(const Style& fill, Vec2 size, double share) {
    const Box* const box = std::get_if<Box>(&fill.look);
    const double radius = box ? std::min(box->radius.widest(), size.y / 2) : 0, width = size.x * share;
    const double inset = std::max(radius - width / 2, 0.0);
    return {0, inset, width, size.y - inset};
}

}  // namespace

void ProgressBar::set_range(double new_from, double new_to) {
    from = new_from;
    to = new_to;
    set_value(now);
    redraw();
}

void ProgressBar::set_value(double value) {
    value = math::clamp(value, from, to);
    if (now == value) return;
    now = value;
    redraw();
}

void ProgressBar::set_styles(Style new_track, Style new_fill) {
    track = std::move(new_track);
    fill = std::move(new_fill);
    redraw();
}

void ProgressBar::draw(Item& item, Vec2 size) {
    const auto& looks = theme().progress_bar;
    (track ? *track : looks.track).draw(item, {0, 0, size.x, size.y});
    const double share = to > from ? (now - from) / (to - from) : 0;
    const Style& look = fill ? *fill : looks.fill;
    if (share > 0) look.draw(item, filled(look, size, share));
}

void Slider::set_range(double new_from, double new_to, double new_step) {
    from = new_from;
    to = std::max(new_from, new_to);
    step = new_step;
    set_value(now);
    redraw();
}

void Slider::set_value(double value) {
    if (step > 0) value = from + math::round((value - from) / step) * step;
    value = math::clamp(value, from, to);
    if (now == value) return;
    now = value;
    redraw();
}

void Slider::set_enabled(bool enabled) {
    is_enabled = enabled;
    redraw();
}

/// The knob stays within the slider, so its middle doesn't reach the ends.
double Slider::place_of(double value) const {
    const double knob = theme().slider.knob.width();
    const double share = to > from ? (value - from) / (to - from) : 0;
    return knob / 2 + share * (size().x - knob);
}

double Slider::content_width() const { return theme().slider.knob.width(); }

double Slider::content_height(double) const {
    const auto& looks = theme().slider;
    return std::max<double>(looks.knob.height(), looks.track.padding.top + looks.track.padding.bottom);
}

void Slider::draw(Item& item, Vec2 size) {
    const auto& looks = theme().slider;
    const double half = (looks.track.padding.top + looks.track.padding.bottom) / 2, middle = size.y / 2;
    const double x = place_of(now);
    looks.track.draw(item, {0, middle - half, size.x, middle + half});
    (is_hovered || is_held ? looks.fill_hovered : looks.fill)
        .draw(item, {0, middle - half, x, middle + half});
    const Texture& knob = is_hovered || is_held ? looks.knob_hovered : looks.knob;
    item.draw_texture_rect(
        knob, Rect::sized(x - knob.width() / 2.0, middle - knob.height() / 2.0, knob.width(), knob.height()));
}

bool Slider::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (!event.pointer()) return false;
    if (event.tap_press() && is_enabled) is_held = true;
    if (!is_held || event.source != InputEvent::Source::MOUSE) return true;
    if (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL)
        is_held = false;
    else
        choose(to_local(event.position).x);
    redraw();
    return true;
}

void Slider::choose(double x) {
    const double before = now, start = place_of(from), way = place_of(to) - start;
    if (way > 0) set_value(from + (x - start) / way * (to - from));
    if (now != before) on_change(now);
}

void Slider::mouse_over(std::optional<Vec2> point) {
    if (std::exchange(is_hovered, point.has_value()) != point.has_value()) redraw();
}
