#pragma once

#include "game/state.h"
#include "protocol/messages.h"

/// The player's reports on his device. Most are foreseen here, and come again from the kingdom, perhaps under
/// another number: each event is told once, and of all but the latest only the heads stay.
class KnownReports {
  public:
    void attach(GameState& game);

    void take(const HeadsMessage& message);
    /// `report` is what the message carries.
    void take(const ReportMessage& message, Report report);

    /// A whole one that was asked for; one that the kingdom no longer has goes.
    void keep(Report report);
    void drop(Id report);
    /// Of all but the latest only the heads stay: whole ones are large.
    void shorten();
    /// Whether the player knows of an event, from whomever he has learnt it.
    bool knows(const std::string& event) const;
    Id open;  ///< the player reads it: it stays whole

    /// The player's state has come, before which there were reports up to `before`. Tells whether the kingdom
    /// has newer ones than it has told.
    bool lacks_heads(int before);

    /// A new connection: the kingdom tells the heads anew.
    void restart() { has_heads_ = asks_heads_ = false; }
    /// The player has gone.
    void clear();

  private:
    void renumber(const Report& real);
    bool is_foreseen(const Report& known) const;
    bool is_told(const Report& real);

    GameState* game_ = nullptr;
    int version_ = -1;  ///< as last told
    bool has_heads_ = false, asks_heads_ = false;
    std::vector<Id> whole_;  ///< that the kingdom has sent, the latest last
    /// A kingdom that comes back from its last save gives the numbers since then to other events, or to the
    /// same one when that ends at another time.
    struct Told {
        Id report;  ///< its number in the kingdom; empty while it is only foreseen
        std::int64_t time = 0;
        std::string event;
    };
    std::vector<Told> told_;
    Connection added_;
};
