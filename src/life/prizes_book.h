#pragma once

#include <unordered_set>

#include "server/realm.h"

/// Keeps account of what players get only once: chests, levels of the pass, milestones and places. And of the
/// points of their pass, which are those of the season's events and victories, each counted once.
class PrizesBook {
  public:
    /// False when the player has had that prize before.
    bool give(Id player, const std::string& prize);
    /// The same for what he is told; what is no prize is always new.
    bool hear(Id player, const std::string& text, std::int64_t now);

    void count(const GameState& player, const Report& report, std::int64_t now);
    /// To be called in the last second of an event.
    void close_event(const Realm& realm);

    /// What is wrong with the points of a player's pass; "" when they are right.
    std::string fault(const Realm& realm, const GameState& player) const;

  private:
    struct Account {
        std::int64_t season = 0;  ///< in which all this was
        std::int64_t of_events = 0, victories = 0;
    };
    Account& account(Id player, std::int64_t now);

    std::unordered_set<std::string> given_;
    OrderedMap<Id, Account> accounts_;
};
