#pragma once

#include <unordered_set>

#include "server/gate.h"
#include "server/keeper.h"
#include "server/memory_store.h"
#include "witness/resident.h"

/// What a kingdom is to be whose players sit at clients of their own.
struct SharedRules {
    std::int64_t seed = 7;
    int players = 12;
    double hours = 6;
    int restarts = 1;    ///< how often its server ends and comes back
    int side = 1200;     ///< beaten camps leave only large maps
    std::string folder;  ///< for what the clients keep
};

/// A whole kingdom of simulated players who play through their own clients' sessions, over lines that are
/// slow and break. What clients and kingdom tell differently is found. One seed, one play: it has a time of
/// its own, and there can be one at a time.
///
///     SharedKingdom kingdom({.seed = 7, .players = 12, .hours = 6, .folder = folder});
///     kingdom.play();
///     if (kingdom.findings.faults() > 0) fmt::print("{}", kingdom.findings.text());
class SharedKingdom {
  public:
    explicit SharedKingdom(SharedRules rules);
    ~SharedKingdom();

    void play();
    /// How the players' orders have ended, by what they were.
    std::map<std::string, Witness::Count> orders() const;
    /// Of how the kingdom stands.
    std::string digest() const;

    Findings findings;

  private:
    void add_services(Realm& realm);
    void open();
    void restart();
    std::unique_ptr<Keeper> new_keeper();
    void pass(double seconds);
    void welcome(Resident& resident);
    void find_shrine(const GameState& city) const;
    void settle(GameState& city, int number) const;

    const SharedRules rules_;
    Random luck_;
    Wire wire_;
    MemoryStore store_;
    std::unique_ptr<Keeper> keeper_ = new_keeper();
    std::unique_ptr<Realm> realm_;
    std::unique_ptr<Gate> gate_;
    std::vector<std::unique_ptr<Resident>> residents_;
    std::unordered_set<Id> settled_;
    Connection reported_, moved_;
};
