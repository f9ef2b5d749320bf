#pragma once

#include "protocol/reply.h"
#include "server/realm.h"
#include "server/services/garrisons.h"

/// Flags and forts of alliances. Built ones give their members land. Attacks wear them down, and they recover
/// when left alone.
class Strongholds : public Service {
  public:
    explicit Strongholds(Realm& realm) : realm_(realm) {}

    Reply place_flag(GameState& player, Vec2 point);
    Reply place_fort(GameState& player, Vec2 point);
    Reply reinforce(GameState& player, Id fort, const Army& wanted);
    Reply take_back(GameState& player, Id fort);

    /// A single march attacks a flag.
    void arrive(GameState& player, Id march, Id flag, std::int64_t t);
    /// An attack on a flag is over; `left` attackers stand.
    void end_flag_attack(const GameState& attacker, Id flag, bool win, double left, std::int64_t t);

    /// How a rally's attack on a fort went.
    struct Assault {
        const GameState& leader;
        bool win = false;
        Army before, left;     ///< the defenders
        double attackers = 0;  ///< who still stand
        std::size_t squads = 0;
        std::int64_t over_at = 0;  ///< whoever stood there reads then how it ended
    };
    garrisons::Outcome end_fort_attack(const Assault& assault, Id fort, std::int64_t t);

    void begin() override;
    void second(std::int64_t t) override;
    std::string_view step() const override { return "rallies_regen"; }
    void offer(Answers& answers) override;

  private:
    const MapObject* fort_of(Id alliance) const;
    std::string ground_block(ObjectKind kind, Vec2 cell) const;
    void build(MapObject object, const GameState& player);
    void report_garrison(const MapObject& fort, const Assault& assault,
                         const OrderedMap<Id, std::int64_t>& shares, std::int64_t t);

    Realm& realm_;
};
