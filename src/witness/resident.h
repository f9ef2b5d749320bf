#pragma once

#include "base/random.h"
#include "game/pulse.h"
#include "life/feuds.h"
#include "wire/memory_line.h"
#include "witness/witness.h"

/// A simulated player at a client of his own. He comes and goes, on a line that is slow or breaks, and does
/// whatever players do. Some live far away, have a thin line or a clock that somebody sets, let their phone
/// sleep, or have a second device.
class Resident {
  public:
    /// `accept` takes his connections to the kingdom.
    Resident(int number, Race race, const std::string& folder, Findings& findings,
             std::function<void(WebSocket)> accept);

    /// A frame of his device.
    void pass(double seconds);
    bool is_here() const { return is_here_; }
    double comes_at() const { return comes_at_; }
    /// The kingdom has gone, and with it all connections.
    void lose_line();

    const int number;
    const std::string name;

  private:
    double delay();
    void come();
    void leave();
    void fall_asleep();
    void wake_up();
    void act();
    void come_to(const Feud& feud);
    void break_line(bool silent);

    Random luck_, weather_;  ///< the line's own draws
    Wire wire_;
    MemoryLine line_;
    GameClock clock_;

  public:
    GameState game{clock_, GameState::Mode::predicting};

  private:
    PlayerSession session_;
    Pulse pulse_{game, SaveFile("")};

  public:
    Witness witness;

  private:
    Tasks deeds_;
    bool is_called_ = false;       ///< to a rally
    std::optional<Random> again_;  ///< the luck with which he did the last thing, and does it once more
    bool is_here_ = false;
    bool is_asleep_ = false;  ///< his device is, and his line may stay
    double comes_at_ = 0, leaves_at_ = 0, acts_at_ = 0;
    Connection called_;
};
