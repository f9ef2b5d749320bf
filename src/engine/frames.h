#pragma once

#include <coroutine>
#include <map>

#include "base/signal.h"
#include "base/task.h"

/// Time as the screen sees it: it passes once a frame. What moves listens to `passed`; tasks wait for a frame
/// or for seconds:
///
///     co_await frames::after(0.5);
namespace frames {

/// Seconds since the program began, the same throughout a frame.
double now();

/// Fires once a frame, before it is drawn, with the seconds since the last one.
Signal<double>& passed();

class Delay {
  public:
    explicit Delay(double seconds) : seconds_(seconds) {}
    Delay(const Delay& other) : seconds_(other.seconds_) {}
    Delay& operator=(const Delay&) = delete;
    ~Delay();

    bool await_ready() const { return seconds_ <= 0; }
    void await_suspend(std::coroutine_handle<> task);
    void await_resume() const {}

  private:
    double seconds_;
    std::multimap<double, Delay*>::iterator place_;
    std::coroutine_handle<> waiting_;

    friend void pass(double seconds);
};

inline Delay after(double seconds) { return Delay(seconds); }

/// The three moments of a frame. `next` comes before it is drawn, `drawn` once it is on the screen, `ended`
/// when nobody works on it any more, so that what removed itself can go.
inline Moment next_frame, frame_drawn, frame_end;
inline auto next() { return next_frame.next(); }
inline auto drawn() { return frame_drawn.next(); }
inline auto ended() { return frame_end.next(); }

/// For whoever runs the loop: lets time pass.
void pass(double seconds);

}  // namespace frames
