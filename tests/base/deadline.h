#pragma once

#include <chrono>

/// When a test gives up what must happen. That is long after, since others may use the machine, and in true
/// time, since tests can stop the device's clocks.
class Deadline {
  public:
    bool is_over() const { return Clock::now() > end_; }

  private:
    using Clock = std::chrono::steady_clock;

    Clock::time_point end_ = Clock::now() + std::chrono::minutes(1);
};
