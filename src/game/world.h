#pragma once

#include <string>

#include "base/id.h"

struct GameState;
struct March;
struct Report;

/// What the rules of one player ask and tell where others are concerned. The kingdom server implements it.
/// Its own answers are those for a player who is alone.
class World {
  public:
    virtual ~World() = default;

    /// Free places for reinforcements in another player's city.
    virtual int reinforce_room(Id /*uid*/) { return 0; }
    /// Secret that the player's summons are drawn from; empty: the rules take their own.
    virtual std::string summon_salt(GameState&) { return {}; }

    /// A text for a player who may be away.
    virtual void alert(GameState&, const std::string& /*text*/) {}
    /// A new report stands in the player's list.
    virtual void report_new(GameState&, const Report&) {}
    /// A march has come home and is no longer in the player's list.
    virtual void march_gone(GameState&, const March&) {}
    /// The wall has fallen: the city has to move.
    virtual void relocate_city(GameState&, std::int64_t /*t*/) {}
};

/// The world of a player who is alone.
inline World NO_OTHERS;
