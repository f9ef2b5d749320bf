#pragma once

#include "server/realm.h"

/// Keeps account of each player's soldiers: those he was given and has trained are somewhere, or their death
/// stands in a report.
class SoldiersBook {
  public:
    /// A new player's soldiers are given to him.
    void open(const GameState& player);

    /// To be called after every change of the player, so that no batch of recruits is missed.
    void follow(const GameState& player);
    void bury(const GameState& player, const Report& report);
    /// Between two looks at all of his soldiers, the others came or went for a known reason.
    void give(const GameState& player, const Army& before, const Army& after);

    /// What is wrong with a player's soldiers; "" when all of them are there.
    std::string fault(const Realm& realm, const GameState& player) const;

    /// All living soldiers of a player.
    static Army all_of(const Realm& realm, const GameState& player);

    Army trained, dead;  ///< of all players

  private:
    struct Account {
        Army owed;
        std::vector<TrainEntry> recruits;
    };
    OrderedMap<Id, Account> accounts_;
};
