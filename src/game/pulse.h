#pragma once

#include "game/save.h"

/// Keeps the player's game going on a client, frame by frame.
class Pulse {
  public:
    Pulse(GameState& state, SaveFile file) : state_(state), file_(std::move(file)) {}

    /// Takes up the saved game. False when there is none.
    bool load();

    /// For every frame, with its length in seconds.
    void update(double seconds);

    /// While the profile is on: whether the last frame had a tick, and the longest one in microseconds.
    bool tick_frame = false;
    double tick_max = 0;

    /// The program is about to close, or to lose the player's attention: it may never come back.
    void pause();
    /// Plays what has happened meanwhile. A kingdom's news have waited, too, and are read before the next
    /// frame goes on.
    void resume();

  private:
    void tick();
    bool waits_for_kingdom();

    GameState& state_;
    SaveFile file_;
    double since_tick_ = 0;
    double since_save_ = 0;
    std::optional<double> woke_at_;       ///< after a long sleep, until the kingdom's news have come
    double behind_at_ = 0;                ///< when they were last missing
    double asked_at_ = clocks::steady();  ///< when the last tick was due
};
