#pragma once

#include "engine/controls.h"
#include "engine/device_input.h"
#include "engine/window.h"

/// The window, what it shows, and the loop that keeps it alive. There is one.
///
/// Each frame takes the input, lets time pass (`frames`), lays out and draws. Scripted sessions call `frame`
/// themselves, with a time of their own, and get the same frames as a player.
class App {
  public:
    explicit App(const Window::Options& options);

    Window window;
    Canvas canvas{window};
    Controls controls{canvas};

    /// The player closed the window or pressed the phone's button for it, or the phone took away what was
    /// drawn: whoever listens can still save.
    Signal<> closing;
    /// The program went to the background, and came back.
    Signal<> paused, resumed;

    /// The most frames in a second; 0 leaves it to the screen.
    void set_frame_cap(int frames_per_second) { frame_cap_ = frames_per_second; }
    int frames_at_most() const { return frame_cap_; }

    /// Runs until `quit`; not at all when that has been said already.
    void run();
    void quit() { running_ = false; }

    /// One frame, `seconds` after the last one. Answers whether it drew anything.
    bool frame(double seconds);

  private:
    void take_events();

    DeviceInput input_{controls, window};
    int frame_cap_ = 0;
    bool running_ = true;
};
