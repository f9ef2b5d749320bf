/*
 * Turns a number within a range into a share of a bar's width, and for the slider also the place
 * of the mouse back into a number. New values go through set_value(), which keeps them in the
 * range and redraws when they change. A press or drag runs from handle() through choose() to
 * set_value(), and on_change follows if the value differs. Drawing and choosing both rely on
 * place_of(), so knob and mouse agree.
 */
#include "engine/slider.h"

#include <algorithm>

#include "base/math.h"

namespace {

/// The filled part of a bar. As long as it is narrower than its round ends, it lies between them.
Rect filled(const Style& fill, Vec2 size, double share) {
    const Box* const box = std::get_if<Box>(&fill.look);
    const double radius = box ? std::min(box->radius.widest(), size.y / 2) : 0, width = size.x * share;
    // With a height of 20, a radius of 10 and a width of 10, the inset is 10 - 5 = 5, so the fill
    // is 10 wide and 10 high.
    const double inset = std::max(radius - width / 2, 0.0);
    return {0, inset, width, size.y - inset};
}

}  // namespace

void ProgressBar::set_range(double new_from, double new_to) {
    from_ = new_from;
    to_ = new_to;
    set_value(now_);
    // The same value can be another share of the new range, and set_value() doesn't redraw when
    // the value stays.
    redraw();
}

void ProgressBar::set_value(double value) {
    value = math::clamp(value, from_, to_);
    if (now_ == value) return;
    now_ = value;
    redraw();
}

void ProgressBar::set_styles(Style new_track, Style new_fill) {
    track_ = std::move(new_track);
    fill_ = std::move(new_fill);
    redraw();
}

void ProgressBar::draw(Item& item, Vec2 size) {
    const auto& looks = theme().progress_bar;
    (track_ ? *track_ : looks.track).draw(item, {0, 0, size.x, size.y});
    const double share = to_ > from_ ? (now_ - from_) / (to_ - from_) : 0;
    const Style& look = fill_ ? *fill_ : looks.fill;
    if (share > 0) look.draw(item, filled(look, size, share));
}

void Slider::set_range(double new_from, double new_to, double new_step) {
    from_ = new_from;
    to_ = std::max(new_from, new_to);
    step_ = new_step;
    set_value(now_);
    redraw();
}

void Slider::set_value(double value) {
    if (step_ > 0) value = from_ + math::round((value - from_) / step_) * step_;
    // Clamping comes last, as rounding can pass the end: from 0 to 11 in steps of 4, 11 becomes 12
    // and then 11 again.
    value = math::clamp(value, from_, to_);
    if (now_ == value) return;
    now_ = value;
    redraw();
}

void Slider::set_enabled(bool enabled) {
    is_enabled_ = enabled;
    redraw();
}

/// The knob stays within the slider, so its middle doesn't reach the ends.
double Slider::place_of(double value) const {
    const double knob = theme().slider.knob.width();
    const double share = to_ > from_ ? (value - from_) / (to_ - from_) : 0;
    // A knob of 20 on a slider of 220 has its middle at 110 for a share of 0.5.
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
    const double x = place_of(now_);
    looks.track.draw(item, {0, middle - half, size.x, middle + half});
    (is_hovered_ || is_held_ ? looks.fill_hovered : looks.fill)
        .draw(item, {0, middle - half, x, middle + half});
    const Texture& knob = is_hovered_ || is_held_ ? looks.knob_hovered : looks.knob;
    item.draw_texture_rect(
        knob, Rect::sized(x - knob.width() / 2.0, middle - knob.height() / 2.0, knob.width(), knob.height()));
}

bool Slider::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (!event.pointer()) return false;
    if (event.tap_press() && is_enabled_) is_held_ = true;
    if (!is_held_ || event.source != InputEvent::Source::MOUSE) return true;
    if (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL)
        is_held_ = false;
    else
        choose(to_local(event.position).x);
    redraw();
    return true;
}

void Slider::choose(double x) {
    const double before = now_, start = place_of(from_), way = place_of(to_) - start;
    // There is no way to go when the range is empty or the slider is no wider than its knob; the
    // check also avoids a division by 0.
    if (way > 0) set_value(from_ + (x - start) / way * (to_ - from_));
    if (now_ != before) on_change(now_);
}

void Slider::mouse_over(std::optional<Vec2> point) {
    // Moves within the slider cause no redraw, only entering and leaving.
    if (std::exchange(is_hovered_, point.has_value()) != point.has_value()) redraw();
}
