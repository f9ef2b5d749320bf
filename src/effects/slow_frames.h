#pragma once

/// Notices when a device doesn't keep up, so that costly lights are left out until it does.
class SlowFrames {
  public:
    /// Once in each frame with a battle. `now` is a clock in seconds that never jumps.
    void pass(double now) {
        const double passed = now - last_;
        last_ = now;
        if (passed <= 0 || passed > 0.5) return;
        if (passed > 0.037) {
            slow_ += passed;
            calm_ = 0;
        } else {
            calm_ += passed;
            if (calm_ > 0.3) slow_ = 0;
        }
        if (slow_ >= 2) lite_ = true;
        if (calm_ >= 10) lite_ = false;
    }
    bool is_lite() const { return lite_; }

  private:
    double last_ = 0, slow_ = 0, calm_ = 0;
    bool lite_ = false;
};
