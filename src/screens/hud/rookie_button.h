#pragma once

#include "content/ids.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "screens/shell/shell.h"

/// Leads newcomers to their path, as long as that lasts.
class RookieButton {
  public:
    RookieButton(Control& root, Shell& shell);

    static constexpr double WIDTH = 112;

    /// `has_room`: no banner needs its place, which begins so far from the right and from the top.
    void refresh(bool has_room, Vec2 corner);

  private:
    void show_face();

    Shell& shell_;
    Column& box_;
    Control *face_, *dot_;
    Label *count_, *time_;
    std::optional<HeroId> shown_;
    Vec2 placed_;
};
