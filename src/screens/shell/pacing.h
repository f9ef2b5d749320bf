#pragma once

#include "engine/app.h"

/// A phone shows 30 frames a second, and 60 for some seconds after a touch on the map: it stays cool, and the
/// map moves smoothly under the finger.
class Pacing {
  public:
    explicit Pacing(App& app) : app(app) {}

    void touched();
    /// `fluent`: a touch counts now.
    void update(bool fluent);

  private:
    App& app;
    double touched_at = -1e9;
    int pace = 0;
    bool asks_display = true;
};
