#include "engine/scroll_area.h"

#include <cmath>

#include "engine/frames.h"

namespace {

/// How far a finger moves before it drags, in units: less is a tap that trembled.
constexpr double DEAD_ZONE = 12;
/// Seconds of a finger's way that make its speed, and seconds after which it counts as resting.
constexpr double TRAIL = 0.1, REST = 0.09;
constexpr double SHORTEST_TRAIL = 0.016;
/// Of a gliding list, in units a second. What is left of its speed after a second.
constexpr double TOP_SPEED = 5000, LEAST_SPEED = 30, GLIDE = 0.04;
constexpr double WHEEL_STEP = 90;
constexpr double SHORTEST_THUMB = 32;

}  // namespace

ScrollArea::ScrollArea() : bar(&item()) {
    set_input(Input::TAKE);
    clip_content();
    bar.set_order(1);
    bar.set_painter([this](Item& painted) {
        const auto& looks = theme().scroll_bar;
        const Vec2 whole = size();
        if (max_offset() <= 0) return;
        looks.track.draw(painted, track(whole));
        (thumb_hovered || grip ? looks.thumb_hovered : looks.thumb).draw(painted, thumb(whole));
    });
}

void ScrollArea::arrange(Vec2 size) {
    content_length = 0;
    for (const auto& child : children())
        if (child->visible()) content_length = std::max(content_length, child->height_in(size.x));
    moved = math::clamp(moved, 0, std::ceil(content_length - size.y));
    for (const auto& child : children())
        if (child->visible()) put_aligned(*child, {0, -moved, size.x, child->height_in(size.x) - moved});
    bar.repaint();
}

double ScrollArea::offset() const {
    size();
    return moved;
}

double ScrollArea::max_offset() const {
    const double height = size().y;
    return std::max(0.0, std::ceil(content_length - height));
}

void ScrollArea::set_offset(double offset) {
    const double wanted = math::clamp(math::round(offset), 0, max_offset());
    if (wanted == moved) return;
    moved = wanted;
    arrange(size());
    scrolled();
}

void ScrollArea::reveal(const Control& control) {
    const Rect seen = on_canvas(), wanted = control.on_canvas();
    if (wanted.top < seen.top)
        set_offset(moved + wanted.top - seen.top);
    else if (wanted.bottom > seen.bottom)
        set_offset(moved + std::min(wanted.bottom - seen.bottom, wanted.top - seen.top));
}

bool ScrollArea::watch(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    const double y = event.position.y;
    if (event.kind == Kind::PRESS) {
        speed = 0;
        stop_gliding();
        finger = Finger{.from = y, .trail = {{frames::now(), y}}};
    }
    if (!finger) return false;
    if (event.kind == Kind::MOVE) {
        const double way = y - finger->from;
        if (!finger->drags && std::abs(way) > DEAD_ZONE) {
            finger->drags = true;
            finger->from += std::copysign(DEAD_ZONE, way);
            finger->offset_from = offset();
        }
        if (finger->drags) follow(y);
        return finger && finger->drags;
    }
    if (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL) {
        const bool rested = frames::now() - finger->trail.back().time > REST;
        if (event.kind == Kind::RELEASE && !rested && speed != 0) {
            glided = moved;
            gliding = frames::passed().connect([this](double seconds) { glide(seconds); });
        }
        finger.reset();
        let_go();
    }
    return false;
}

void ScrollArea::follow(double y) {
    const double now = frames::now();
    auto& trail = finger->trail;
    if (trail.back().time == now)
        trail.back().y = y;
    else
        trail.push_back({now, y});
    while (trail.size() > 2 && now - trail.front().time > TRAIL) trail.erase(trail.begin());
    const double seconds = now - trail.front().time;
    speed =
        seconds < SHORTEST_TRAIL ? 0 : math::clamp((trail.front().y - y) / seconds, -TOP_SPEED, TOP_SPEED);
    set_offset(finger->offset_from - (y - finger->from));
}

void ScrollArea::glide(double seconds) {
    glided += speed * seconds;
    speed *= std::pow(GLIDE, seconds);
    set_offset(glided);
    const bool at_end = std::abs(moved - glided) > 2;
    if (at_end || !shown() || std::abs(speed) < LEAST_SPEED) stop_gliding();
}

bool ScrollArea::handle(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    if (event.kind == Kind::WHEEL) {
        stop_gliding();
        set_offset(offset() - event.amount * WHEEL_STEP);
        return max_offset() > 0;
    }
    const double y = to_local(event.position).y;
    if (event.tap_press() && !event.from_touch && covers(to_local(event.position), size())) {
        grip = y - thumb(size()).top;
    } else if (grip && event.kind == Kind::MOVE) {
        const Rect held = thumb(size());
        set_offset((y - *grip) * max_offset() / (size().y - held.height()));
    } else if (grip && (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL)) {
        grip.reset();
    } else {
        return false;
    }
    bar.repaint();
    return true;
}

void ScrollArea::mouse_over(std::optional<Vec2> point) {
    const bool over = point && covers(*point, size());
    if (std::exchange(thumb_hovered, over) != over) bar.repaint();
}

bool ScrollArea::covers(Vec2 point, Vec2 size) const {
    return max_offset() > 0 && thumb(size).contains(point);
}

Rect ScrollArea::track(Vec2 size) const {
    const Sides& padding = theme().scroll_bar.track.padding;
    return {size.x - padding.left - padding.right, 0, size.x, size.y};
}

Rect ScrollArea::thumb(Vec2 size) const {
    Rect rect = track(size);
    const double length = std::max(SHORTEST_THUMB, size.y * size.y / content_length);
    rect.top = (size.y - length) * moved / max_offset();
    rect.bottom = rect.top + length;
    return rect;
}
