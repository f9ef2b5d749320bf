/*
 * Moves and fades controls by the time since a given moment, not since the call. Everything goes
 * through play, which puts the control at once where it belongs by now and animates only what is
 * left; pop, land and flash merely tell it what to do at a given second.
 */
#include "screens/windows/heroes/reveal.h"

#include <algorithm>
#include <cmath>

#include "engine/frames.h"

namespace {

/// How far a change is that takes some seconds from a moment on.
double share(double passed, double from, double seconds) {
    // Stays 0 before `from` and 1 after the end: from 0.2 and over 0.3 seconds, a passed time of
    // 0.35 gives 0.5. The length must not be 0.
    return std::clamp((passed - from) / seconds, 0.0, 1.0);
}

/// Around its middle, as soon as that is known.
void scale(Control& control, double size) {
    if (control.controls()) control.item().set_pivot(control.size() / 2);
    control.item().set_scale(size);
}

}  // namespace

void reveal::play(Control& control, double since, double seconds, Animation::Apply move) {
    // The first move comes at once, so no frame shows the control in its usual state. A movement
    // of 0.6 seconds that began 0.2 ago has 0.4 left; one that began long ago gets its last state
    // and no animation.
    const double passed = std::clamp(frames::now() - since, 0.0, seconds);
    move(passed);
    if (passed < seconds)
        control.animate(Animation().change(passed, seconds, seconds - passed, std::move(move)));
}

void reveal::pop(Control& control, double since, double delay) {
    constexpr double FROM = 0.3, APPEARS = 0.22, GROWS = 0.3;
    play(control, since, delay + GROWS, [&control, delay](double passed) {
        control.item().set_tint(WHITE.with_alpha(static_cast<float>(share(passed, delay, APPEARS))));
        scale(control, std::lerp(FROM, 1.0, eased(Ease::BACK_OUT, share(passed, delay, GROWS))));
    });
}

void reveal::land(Control& control, double since) {
    constexpr double FROM = 1.6, TAKES = 0.4;
    play(control, since, TAKES, [&control](double passed) {
        scale(control, std::lerp(FROM, 1.0, eased(Ease::BACK_OUT, share(passed, 0, TAKES))));
    });
}

void reveal::flash(Control& control, double since) {
    constexpr double BRIGHT = 0.85, FADES = 0.6;
    play(control, since, FADES, [&control](double passed) {
        const double light = BRIGHT * (1 - eased(Ease::QUAD_OUT, share(passed, 0, FADES)));
        control.item().set_tint(WHITE.with_alpha(static_cast<float>(light)));
    });
}
