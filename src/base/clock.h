#pragma once

#include <optional>

/// The two clocks of the device, in seconds.
namespace clocks {

/// Unix time. It jumps when somebody sets the device's clock.
double device();

/// Time since some moment, for measuring and for deadlines. It never jumps, and goes on while the device
/// sleeps.
double steady();

}  // namespace clocks

/// The clock that the rules go by: the device's Unix time, shifted to that of the server.
class GameClock {
  public:
    double now() const { return frozen_ ? *frozen_ : device() + shift_; }

    double offset() const { return shift_; }
    void set_offset(double seconds) { shift_ = seconds; }

    /// Shifts the clock so that it shows `server_now` at this moment.
    void follow(double server_now) {
        if (held_) hold();
        shift_ = server_now - device();
    }

    /// Until `go_on` all that asks it is told the same moment.
    void hold() { held_ = clocks::device(); }
    void go_on() { held_.reset(); }

    /// Stops the clock at a moment, for tests and staged scenes; `thaw` lets it run again.
    void freeze(double at) { frozen_ = at; }
    void thaw() { frozen_.reset(); }

  private:
    double device() const { return held_ ? *held_ : clocks::device(); }

    double shift_ = 0;
    std::optional<double> held_, frozen_;
};
