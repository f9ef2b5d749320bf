/*
 * Scrolls children along one axis, which along_ picks as a pointer to the x or y of a point.
 * Dragging and gliding start in watch(), the wheel and the thumb of the scroll bar are served by
 * handle(), and all of them end in set_offset(). That rounds and clamps the offset, stores it in
 * moved_ and has arrange() place the children anew. arrange() also measures content_length_, on
 * which max_offset() and the thumb depend.
 */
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
    // A content of 300.0005 in a room of 300 gives 0, so no bar appears; 300.4 gives 1, a whole
    // unit like the offsets.
    return std::max(0.0, std::ceil(content - seen - HAIR));
}

}  // namespace

ScrollArea::ScrollArea(Way way) : along_(way == Way::DOWN ? &Vec2::y : &Vec2::x), bar_(&item()) {
    set_input(Input::TAKE);
    clip_content();
    bar_.set_order(1);
    bar_.set_painter([this](Item& painted) {
        const auto& looks = theme().scroll_bar;
        const Vec2 whole = size();
        if (max_offset() <= 0) return;
        looks.track.draw(painted, track(whole));
        (thumb_hovered_ || grip_ ? looks.thumb_hovered : looks.thumb).draw(painted, thumb(whole));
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
    content_length_ = 0;
    for (const auto& child : children())
        if (child->visible()) content_length_ = std::max(content_length_, length(*child));
    // The content may have shrunk or the area grown since the last time, so the offset is limited
    // again before anything is placed by it.
    moved_ = math::clamp(moved_, 0, hidden(content_length_, size.*along_));
    for (const auto& child : children()) {
        if (!child->visible()) continue;
        Vec2 from, to = size;
        from.*along_ = -moved_;
        to.*along_ = length(*child) - moved_;
        put_aligned(*child, {from.x, from.y, to.x, to.y});
    }
    leave_out_far(*this, {0, 0, size.x, size.y});
    bar_.repaint();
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
    // Called for a layout that may be due, not for its result: arrange() can change moved_, so the
    // order matters.
    size();
    return moved_;
}

double ScrollArea::max_offset() const {
    const double seen = size().*along_;
    return hidden(content_length_, seen);
}

void ScrollArea::set_offset(double offset) {
    const double wanted = math::clamp(math::round(offset), 0, max_offset());
    if (wanted == moved_) return;
    moved_ = wanted;
    arrange(size());
    scrolled();
}

void ScrollArea::reveal(const Control& control) {
    const Rect seen = on_canvas(), wanted = control.on_canvas();
    const double before = is_sideways() ? wanted.left - seen.left : wanted.top - seen.top;
    const double behind = is_sideways() ? wanted.right - seen.right : wanted.bottom - seen.bottom;
    if (before < 0)
        set_offset(moved_ + before);
    else if (behind > 0)
        set_offset(moved_ + std::min(behind, before));
}

bool ScrollArea::watch(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    const double place = event.position.*along_;
    if (event.kind == Kind::PRESS) {
        speed_ = 0;
        stop_gliding();
        finger_ = Finger{.from = place, .trail = {{frames::now(), place}}};
    }
    if (!finger_) return false;
    if (event.kind == Kind::MOVE) {
        const double way = place - finger_->from;
        if (!finger_->drags && std::abs(way) > DEAD_ZONE) {
            finger_->drags = true;
            // The dead zone is taken out of the way so that the content doesn't jump: pressed at
            // 100 and now at 115, the start becomes 112 and the content moves by 3.
            finger_->from += std::copysign(DEAD_ZONE, way);
            finger_->offset_from = offset();
        }
        if (finger_->drags) follow(place);
        return finger_ && finger_->drags;
    }
    if (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL) {
        // A finger that stood still before it lifted leaves no glide, though speed_ still holds
        // the value of its last move.
        const bool rested = frames::now() - finger_->trail.back().time > REST;
        if (event.kind == Kind::RELEASE && !rested && speed_ != 0) {
            glided_ = moved_;
            gliding_ = frames::passed().connect([this](double seconds) { glide(seconds); });
        }
        finger_.reset();
        let_go();
    }
    return false;
}

void ScrollArea::follow(double place) {
    const double now = frames::now();
    auto& trail = finger_->trail;
    if (trail.back().time == now)
        trail.back().place = place;
    else
        trail.push_back({now, place});
    while (trail.size() > 2 && now - trail.front().time > TRAIL) trail.erase(trail.begin());
    const double seconds = now - trail.front().time;
    // This is the speed of the offset, so it runs against the finger: from 300 to 260 within 0.08
    // seconds makes 500. Too short a trail would give wild values and counts as 0.
    speed_ = seconds < SHORTEST_TRAIL
                 ? 0
                 : math::clamp((trail.front().place - place) / seconds, -TOP_SPEED, TOP_SPEED);
    set_offset(finger_->offset_from - (place - finger_->from));
}

void ScrollArea::glide(double seconds) {
    // glided_ keeps the fractions that set_offset() rounds off: 40 units a second at 100 frames a
    // second are 0.4 a frame, which would otherwise never move the content.
    glided_ += speed_ * seconds;
    // A power of the time makes the slowing independent of the frame rate: two steps of 0.5
    // seconds leave 0.2 * 0.2 = 0.04.
    speed_ *= std::pow(GLIDE, seconds);
    set_offset(glided_);
    // Rounding parts the two by half a unit at most, so more than 2 shows that the offset was held
    // back, as at an end.
    const bool at_end = std::abs(moved_ - glided_) > 2;
    if (at_end || !shown() || std::abs(speed_) < LEAST_SPEED) stop_gliding();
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
        grip_ = at.*along_ - from;
    } else if (grip_ && event.kind == Kind::MOVE) {
        // The thumb has a shorter way than the content: with 400 seen of 1600 it is 100 long and
        // has 300 to go for an offset of 1200, so each unit moves the content by 4.
        set_offset((at.*along_ - *grip_) * max_offset() / (size().*along_ - (to - from)));
    } else if (grip_ && (event.kind == Kind::RELEASE || event.kind == Kind::CANCEL)) {
        grip_.reset();
    } else {
        return false;
    }
    bar_.repaint();
    return true;
}

void ScrollArea::mouse_over(std::optional<Vec2> point) {
    const bool over = point && covers(*point, size());
    if (std::exchange(thumb_hovered_, over) != over) bar_.repaint();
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
    const double seen = size.*along_;
    const double length = std::max(SHORTEST_THUMB, seen * seen / std::max(1.0, content_length_));
    // At the greatest offset the thumb ends exactly at `seen`; the 1.0 guards the division when
    // nothing is hidden.
    const double from = (seen - length) * moved_ / std::max(1.0, max_offset());
    return {from, from + length};
}

Rect ScrollArea::thumb(Vec2 size) const {
    const Rect whole = track(size);
    const auto [from, to] = thumb_ends(size);
    return is_sideways() ? Rect{from, whole.top, to, whole.bottom} : Rect{whole.left, from, whole.right, to};
}
