/*
 * Runs animations as a list of steps, one after another, each made of changes that run side by
 * side. The builders fill the steps, start() connects the state to the frame signal, and
 * State::advance() applies the changes that are due and moves on. The state is shared with the
 * connected function, so it can outlive the Animation that made it.
 */
#include "engine/animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <vector>

#include "engine/frames.h"

namespace {

struct Change {
    double from, to, delay, seconds;
    Animation::Apply apply;
    Ease ease;

    double end() const { return delay + seconds; }
};

using Step = std::vector<Change>;

/// Turns the way a change begins into the way it ends, or into both halves.
template <class In>
double out(In in, double share) {
    // Mirrors the curve in both directions, so a fast end becomes a fast beginning.
    return 1 - in(1 - share);
}
template <class In>
double in_out(In in, double share) {
    // Each half runs the curve at double speed and half height: with quad, 0.25 gives 0.125 and
    // 0.75 gives 0.875.
    return share < 0.5 ? in(share * 2) / 2 : 1 - in(2 - share * 2) / 2;
}

double sine(double share) { return 1 - std::cos(share * std::numbers::pi / 2); }
double quad(double share) { return share * share; }
double back(double share) {
    constexpr double SWING = 1.70158;  // reaches a tenth beyond the end
    // Falls below 0 before it rises, to about -0.088 at 0.5; mirrored by out(), it passes 1
    // instead.
    return share * share * ((SWING + 1) * share - SWING);
}

}  // namespace

double eased(Ease ease, double share) {
    switch (ease) {
        case Ease::LINEAR:
            return share;
        case Ease::SINE_IN:
            return sine(share);
        case Ease::SINE_OUT:
            return out(sine, share);
        case Ease::SINE_IN_OUT:
            return in_out(sine, share);
        case Ease::QUAD_IN:
            return quad(share);
        case Ease::QUAD_OUT:
            return out(quad, share);
        case Ease::QUAD_IN_OUT:
            return in_out(quad, share);
        case Ease::BACK_IN:
            return back(share);
        case Ease::BACK_OUT:
            return out(back, share);
        case Ease::BACK_IN_OUT:
            return in_out(back, share);
    }
    return share;
}

struct Animation::State {
    std::vector<Step> steps;
    int rounds = 1;

    Connection time;
    std::size_t step = 0;
    double passed = 0;  ///< since the step began
    int round = 0;
    bool runs = false;

    void advance(double seconds);
};

// Every call can stop or free the animation: `runs` is asked after each. The signal keeps the state alive
// until this has returned.
void Animation::State::advance(double seconds) {
    const double before = passed;
    passed += seconds;
    double length = 0;
    for (const Change& change : steps[step]) {
        length = std::max(length, change.end());
        // Skips what hasn't begun or had ended before this frame. At 0 nothing has been applied
        // yet, so a change without length still gets its one call.
        if (passed < change.delay || (before >= change.end() && before > 0)) continue;
        const double share = change.seconds > 0 ? (passed - change.delay) / change.seconds : 1;
        // The last call gives exactly `to`, without rounding, however far the frame went beyond
        // the end.
        change.apply(share >= 1 ? change.to : std::lerp(change.from, change.to, eased(change.ease, share)));
        if (!runs) return;
    }
    if (passed < length) return;
    const double rest = passed - length;
    passed = 0;
    // Time left over goes to the next step, so slow frames don't stretch the animation: 0.13
    // seconds in a step of 0.1 leave 0.03.
    if (++step < steps.size()) return rest > 0 ? advance(rest) : void();
    step = 0;
    // The rest is dropped between rounds, so even an endless animation of steps without length
    // does one round a frame at most.
    if (rounds == FOREVER || ++round < rounds) return;
    runs = false;
    time.disconnect();
}

Animation::Animation() : state_(std::make_shared<State>()) {}
Animation::Animation(Animation&&) noexcept = default;
Animation& Animation::operator=(Animation&& other) noexcept {
    if (this != &other) {
        // The old state must be stopped first: its connection holds it and would go on applying
        // changes.
        stop();
        state_ = std::move(other.state_);
    }
    return *this;
}
Animation::~Animation() { stop(); }

// Opens a new step, which begins when the longest change of the step before has ended.
Animation&& Animation::change(double from, double to, double seconds, Apply apply, Ease ease,
                              double delay) && {
    state_->steps.emplace_back();
    return std::move(*this).beside(from, to, seconds, std::move(apply), ease, delay);
}

Animation&& Animation::beside(double from, double to, double seconds, Apply apply, Ease ease,
                              double delay) && {
    // As the first call it opens a step of its own; otherwise it joins the last one, and its delay
    // counts from that step's beginning.
    if (state_->steps.empty()) state_->steps.emplace_back();
    state_->steps.back().push_back({from, to, delay, seconds, std::move(apply), ease});
    return std::move(*this);
}

Animation&& Animation::wait(double seconds) && {
    return std::move(*this).change(0, 0, seconds, [](double) {});
}

Animation&& Animation::call(std::function<void()> action) && {
    // A change without length, which advance() applies once in each round.
    return std::move(*this).change(0, 0, 0, [action = std::move(action)](double) { action(); });
}

Animation&& Animation::repeat(int times) && {
    state_->rounds = times;
    return std::move(*this);
}

// Always begins anew, also while running; stop() first drops the old connection, or time would
// pass twice as fast. Needs an animation that hasn't been moved from.
void Animation::start() {
    stop();
    if (state_->steps.empty()) return;
    state_->step = 0;
    state_->passed = 0;
    state_->round = 0;
    state_->runs = true;
    // Holds the state and not `this`, so the animation can be moved or freed while it runs.
    state_->time = frames::passed().connect([held = state_](double seconds) { held->advance(seconds); });
}

void Animation::stop() {
    // An animation that was moved from has no state, yet its destructor comes here too.
    if (!state_) return;
    state_->runs = false;
    state_->time.disconnect();
}

bool Animation::running() const { return state_ && state_->runs; }
