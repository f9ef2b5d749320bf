#pragma once

#include <utility>

#include "base/clock.h"
#include "base/task.h"

/// The session's frames, and the seconds for which it was there to hear something. While a phone sleeps,
/// nobody else is slow: whoever waits for an answer waits on afterwards.
class Awake {
  public:
    /// To be called in each frame.
    void pass() {
        constexpr double ASLEEP = 3;  ///< a frame that took longer: the program was away
        const double now = clocks::steady(), frame = now - std::exchange(passed_at_, now);
        if (frame <= ASLEEP) now_ += frame;
        frame_.come();
    }

    auto next_frame() { return frame_.next(); }
    double now() const { return now_; }

  private:
    double passed_at_ = clocks::steady(), now_ = 0;
    Moment frame_;
};
