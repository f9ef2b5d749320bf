#pragma once

#include "protocol/reply.h"
#include "server/services/garrisons.h"
#include "server/war/camps.h"

struct BattleResult;

/// Who holds a holy place: "[ЛЕВ] (Тарвелия)", "Северная Марка" or "ничьё".
std::string holder_text(const MapObject& shrine);

/// The holy places of the war: their garrisons, and what becomes of them when players or other kingdoms
/// attack. Several armies can fight for one at the same time, each against those whom it met; what they have
/// killed is taken from whoever stands there when the fight ends.
class Shrines {
  public:
    Shrines(Realm& realm, Camps& camps) : realm_(realm), camps_(camps) {}

    Reply reinforce(GameState& player, Id shrine, const Army& wanted);

    /// How players' attack went.
    struct Assault {
        const GameState& leader;
        const BattleResult& result;
        std::vector<Id> players;  ///< all attackers
        bool is_rally = false;
    };
    garrisons::Outcome end_attack(const Assault& assault, Id shrine, std::int64_t t);
    /// Whether somebody still stands there after a fight that was won.
    bool holds_out(Id shrine, const BattleResult& result) const;

    /// An army of another kingdom has arrived, and fights.
    void meet(const RivalMarch& rival, std::int64_t t);

  private:
    void capture(const Assault& assault, const MapObject& before, std::int64_t t);
    void hold(const Assault& assault, const MapObject& before, Army left);
    void change_hands(Id shrine, Id camp, const GameState* leader, Army garrison, std::int64_t t);
    void thank_defenders(const MapObject& shrine);

    Realm& realm_;
    Camps& camps_;
};
