#pragma once

#include "engine/controls.h"
#include "engine/label.h"
#include "game/state.h"

/// Tells what a building's next level costs, and starts it. One is open at most.
class BuildingPanel {
  public:
    BuildingPanel(Controls& controls, GameState& game);

    /// `side`: of the screen, BEGIN for the left one.
    void open(BuildingId key, Align side);
    void close();
    bool is_open() const { return static_cast<bool>(window); }

    /// To be called after every change of the player's state.
    void refresh();

    /// When the last one closed, in seconds of `frames::now`.
    double closed_at() const { return since; }

  private:
    void fill(Control& column);
    void add_work(Control& column, const BuildEntry& entry);
    void add_offer(Control& column);

    Controls& controls;
    GameState& game;
    BuildingId key;
    Handle<Control> window, content;
    double since = -1e9;
};
