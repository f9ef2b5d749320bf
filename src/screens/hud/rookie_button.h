#pragma once

#include "content/ids.h"
#include "engine/containers.h"
#include "engine/label.h"
#include "screens/shell/shell.h"

/// Leads newcomers to their path, as long as that lasts.
class RookieButton {
  public:
    RookieButton(Control& root, Shell& shell);

    /// `has_room`: no banner needs its place, which ends so far from the right.
    void refresh(bool has_room, double from_right);

  private:
    void show_face();

    Shell& shell_;
    Column& box_;
    Control *face_, *dot_;
    Label *count_, *time_;
    std::optional<HeroId> shown_;
    double placed_ = 0;
};
