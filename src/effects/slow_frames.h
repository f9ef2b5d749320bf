#pragma once

/// Notices when a device doesn't keep up, so that costly lights are left out until it does.
class SlowFrames {
  public:
    /// Once in each frame with a battle. `now` is a clock in seconds that never jumps.
    void pass(double now) {
        const double passed = now - last;
        last = now;
        if (passed <= 0 || passed > 0.5) return;
        if (passed > 0.037) {
            slow += passed;
            calm = 0;
        } else {
            calm += passed;
            if (calm > 0.3) slow = 0;
        }
        if (slow >= 2) lite = true;
        if (calm >= 10) lite = false;
    }
    bool is_lite() const { return lite; }

  private:
    double last = 0, slow = 0, calm = 0;
    bool lite = false;
};
