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
    /// Who has died in the war's holy places, of whom no report tells. To be called in each second.
    void bury_garrisons(const Realm& realm);
    /// They have changed without a fight.
    void excuse_garrisons(const Realm& realm);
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
    /// By what one sees that a holy place was fought for.
    struct Shrine {
        explicit Shrine(const MapObject& object);
        Shrine() = default;
        bool has_fought_since(const Shrine& before) const;

        OrderedMap<Id, DonorLoss> losses;
        double garrison = 0;
        std::int64_t since = 0;
    };
    OrderedMap<Id, Shrine> shrines_;
};
