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

/// How far the content can move. Sums of lengths are a hair too long at times, which hides nothing.
double hidden(double content, double seen) {
    constexpr double HAIR = 0.001;
    return std::max(0.0, std::ceil(content - seen - HAIR));
}

}  // namespace

ScrollArea::ScrollArea(Way way) : along(way == Way::DOWN ? &Vec2::y : &Vec2::x), bar(&item()) {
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

double ScrollArea::content_height(double /*width*/) const {
    double height = 0;
    if (is_sideways())
        for (const auto& child : children())
            if (child->visible()) height = std::max(height, child->needed_height(child->needed_width()));
    return height;
}

void ScrollArea::arrange(Vec2 size) {
    const auto length = [&](const Control& child) {
        return is_sideways() ? child.needed_width() : child.height_in(size.x);
    };
    content_length = 0;
    for (const auto& child : children())
        if (child->visible()) content_length = std::max(content_length, length(*child));
    moved = math::clamp(moved, 0, hidden(content_length, size.*along));
    for (const auto& child : children()) {
        if (!child->visible()) continue;
        Vec2 from, to = size;
        from.*along = -moved;
        to.*along = length(*child) - moved;
        put_aligned(*child, {from.x, from.y, to.x, to.y});
    }
    leave_out_far(*this, {0, 0, size.x, size.y});
    bar.repaint();
}

/// What lies far from the sight waits with its drawing until it comes near. `seen` is in the coordinates of
/// `parent`.
void ScrollArea::leave_out_far(const Control& parent, const Rect& seen) {
    constexpr double NEAR = 200;
    for (const auto& child : parent.children()) {
        if (!child->visible()) continue;
        const Rect place = child->rect();
        const bool is_far = !place.overlaps(seen.grown(NEAR));
        child->item().leave_out(is_far);
        if (!is_far && (place.width() > seen.width() || place.height() > seen.height()))
            leave_out_far(*child, seen.moved({-place.left, -place.top}));
    }
}

double ScrollArea::offset() const {
    size();
    return moved;
}

double ScrollArea::max_offset() const {
    const double seen = size().*along;
    return hidden(content_length, seen);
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
    const double before = is_sideways() ? wanted.left - seen.left : wanted.top - seen.top;
    const double behind = is_sideways() ? wanted.right - seen.right : wanted.bottom - seen.bottom;
    if (before < 0)
        set_offset(moved + before);
    else if (behind > 0)
        set_offset(moved + std::min(behind, before));
}

bool ScrollArea::watch(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    const double place = event.position.*along;
    if (event.kind == Kind::PRESS) {
        speed = 0;
        stop_gliding();
        finger = Finger{.from = place, .trail = {{frames::now(), place}}};
    }
    if (!finger) return false;
    if (event.kind == Kind::MOVE) {
        const double way = place - finger->from;
        if (!finger->drags && std::abs(way) > DEAD_ZONE) {
            finger->drags = true;
            finger->from += std::copysign(DEAD_ZONE, way);
            finger->offset_from = offset();
        }
        if (finger->drags) follow(place);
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

void ScrollArea::follow(double place) {
    const double now = frames::now();
    auto& trail = finger->trail;
    if (trail.back().time == now)
        trail.back().place = place;
    else
        trail.push_back({now, place});
    while (trail.size() > 2 && now - trail.front().time > TRAIL) trail.erase(trail.begin());
    const double seconds = now - trail.front().time;
    speed = seconds < SHORTEST_TRAIL
                ? 0
                : math::clamp((trail.front().place - place) / seconds, -TOP_SPEED, TOP_SPEED);
    set_offset(finger->offset_from - (place - finger->from));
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
        if (is_sideways()) return false;
        stop_gliding();
        set_offset(offset() - event.amount * WHEEL_STEP);
        return max_offset() > 0;
    }
    const Vec2 at = to_local(event.position);
    const auto [from, to] = thumb_ends(size());
    if (event.tap_press() && !event.from_touch && covers(at, size())) {
        grip = at.*along - from;
    } else if (grip && event.kind == Kind::MOVE) {
        set_offset((at.*along - *grip) * max_offset() / (size().*along - (to - from)));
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
    const double breadth = padding.left + padding.right;
    return is_sideways() ? Rect{0, size.y - breadth, size.x, size.y}
                         : Rect{size.x - breadth, 0, size.x, size.y};
}

std::pair<double, double> ScrollArea::thumb_ends(Vec2 size) const {
    const double seen = size.*along;
    const double length = std::max(SHORTEST_THUMB, seen * seen / std::max(1.0, content_length));
    const double from = (seen - length) * moved / std::max(1.0, max_offset());
    return {from, from + length};
}

Rect ScrollArea::thumb(Vec2 size) const {
    const Rect whole = track(size);
    const auto [from, to] = thumb_ends(size);
    return is_sideways() ? Rect{from, whole.top, to, whole.bottom} : Rect{whole.left, from, whole.right, to};
}
