#pragma once

#include "engine/app.h"

/// A phone shows 30 frames a second, and 60 for some seconds after a touch on the map: it stays cool, and the
/// map moves smoothly under the finger.
class Pacing {
  public:
    explicit Pacing(App& app) : app_(app) {}

    void touched();
    /// `fluent`: a touch counts now.
    void update(bool fluent);

    /// Another pace, to see how it looks and what it costs.
    struct Trial {
        bool on_desktop = false;  ///< as on a phone
        int calm = 30;            ///< frames in a second while nothing is touched
        bool always_fast = false;
    };
    void try_out(const Trial& other) {
        trial_ = other;
        pace_ = 0;
    }
    const Trial& tried() const { return trial_; }

  private:
    App& app_;
    double touched_at_ = -1e9;
    int pace_ = 0;
    Trial trial_;
    bool asks_display_ = true;
};
