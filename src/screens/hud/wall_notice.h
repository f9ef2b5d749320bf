#pragma once

#include "engine/containers.h"
#include "engine/controls.h"
#include "engine/label.h"
#include "screens/shell/shell.h"

struct Report;

/// Somebody fights at the player's wall: he can go and look. Later it says that the fight is over.
class WallNotice {
  public:
    WallNotice(Control& layer, Shell& shell) : layer_(layer), shell_(shell) {}

    void show(const Report& fight);
    void hide();
    /// Some times a second.
    void update();

    /// It is seen, and doesn't fade yet.
    bool live() const { return panel_ && !fades_; }
    Control* box() const { return panel_.get(); }

  private:
    void end_fight();

    Control& layer_;
    Shell& shell_;
    Handle<Panel> panel_;
    std::string who_;
    double until_ = 0;           ///< second of the game from which it fades, after some grace
    std::optional<double> end_;  ///< of the fight, while that still goes on
    bool fades_ = false;
};
