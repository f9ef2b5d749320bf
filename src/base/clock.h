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
    double now() const { return frozen ? *frozen : clocks::device() + shift; }

    double offset() const { return shift; }
    void set_offset(double seconds) { shift = seconds; }

    /// Shifts the clock so that it shows `server_now` at this moment.
    void follow(double server_now) { shift = server_now - clocks::device(); }

    /// Stops the clock at a moment, for tests and staged scenes; `thaw` lets it run again.
    void freeze(double at) { frozen = at; }
    void thaw() { frozen.reset(); }

  private:
    double shift = 0;
    std::optional<double> frozen;
};
