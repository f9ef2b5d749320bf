#pragma once

#include <functional>

#include "engine/control.h"

/// Shows a part of its content, which is as wide as the area and as high as it needs to be. It follows the
/// finger, the wheel and its bar, and glides on after a swipe.
class ScrollArea : public Control {
  public:
    ScrollArea();

    /// How far the content has moved up, in units; always between 0 and `max_offset`.
    double offset() const;
    void set_offset(double offset);
    double max_offset() const;
    /// Scrolls no further than needed to show a control of its content.
    void reveal(const Control& control);

    /// Whether a finger rests or moves on it; `on_let_go` follows when it leaves.
    bool touched() const { return finger_down; }
    void stop_gliding() { speed = 0; }

    std::function<void()> on_scroll;
    std::function<void()> on_let_go;

  private:
    bool finger_down = false;
    double speed = 0;
};
