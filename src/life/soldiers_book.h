#pragma once

#include "server/realm.h"

/// Keeps account of each player's soldiers: those he was given and has trained are somewhere, or their death
/// stands in a report.
class SoldiersBook {
  public:
    /// From now on the player's soldiers are those whom he has.
    void open(const Realm& realm, const GameState& player);

    /// To be called after every change of the player, so that no batch of recruits is missed.
    void follow(const GameState& player);
    void bury(const GameState& player, const Report& report);
    /// Who has died in a garrison just now. Only of those in the war's holy places no report tells.
    void bury(const MapObject& garrison);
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
    void bury(Id player, const Army& fallen);

    OrderedMap<Id, Account> accounts_;
};
