#pragma once

#include "battle/forces.h"
#include "server/realm.h"

struct Report;

// Garrisons of forts, gates, holy sites and shrines: allies put soldiers into them from their cities. An
// object's `donors` say whose soldiers its `garrison` has; a guard of its own may stand there, too. No player
// ever owns more there than he has put in.

namespace garrisons {

/// The whole soldiers that a player wants to put in; or why he can't, in `why`.
struct Chosen {
    Army army;
    std::int64_t count = 0;
    std::string why;
};
Chosen choose(const GameState& player, const Army& wanted);

/// Moves them from the player's city into the garrison.
void put_in(Realm& realm, GameState& player, Id object, const Army& army);
/// Gives back what is left of a player's soldiers there. Answers how many they were.
std::int64_t take_back(Realm& realm, GameState& player, Id object);
/// All soldiers of a player who stand in garrisons.
Army lent(const Realm& realm, const GameState& player);
/// How many soldiers each player has there.
OrderedMap<Id, std::int64_t> shares(const MapObject& object);

/// What of a side still stands after a battle.
Army survivors(const std::vector<BattleGroup>& groups);

/// An attack was beaten off: of the defenders, who were `before`, those `left` stand. The donors share the
/// losses.
void hold(Realm& realm, Id object, const Army& before, const Army& left);
/// The garrison has fallen with all its donors' soldiers. `name` tells them which one.
void fall(Realm& realm, Id object, std::string_view name);

/// What came of an attack on a garrison.
struct Outcome {
    std::string text;
    std::int64_t dead = 0;  ///< of the donors' soldiers
};
/// How many of them died for good.
std::int64_t dead_of(const MapObject& object);

/// What the last attack has cost a player.
struct Toll {
    std::int64_t hospital = 0, dead = 0, light = 0;
};
Toll toll(const DonorLoss& loss);
/// The same in words: "Потери: в госпитале 40, погибли 50 (в проходе гибнет половина тяжело раненых)".
std::string toll_text(const DonorLoss* loss, std::string_view where);
/// Notes it in the player's report.
void note_loss(Report& report, const DonorLoss* loss);

/// "3 отряда".
std::string squads_text(std::size_t n);
/// "[ЛЕВ] Анна", or the name alone.
std::string name_with_tag(const GameState& player);

}  // namespace garrisons
