#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "base/id.h"

struct BattleResult;
struct FieldMarch;
struct GameState;
struct MarchTarget;
struct Report;
enum class MarchPhase : std::uint8_t;

/// Why a march that was chased is no longer there.
enum class GoneWhy : std::uint8_t {
    home,
    ally,  ///< it is in an ally's city
    dead,
    tele,  ///< nobody knows
};

/// What the rules of one player ask and tell where others are concerned. The kingdom's server implements it;
/// its own answers are those for a player who is alone.
///
/// Its questions are const and change nothing at all. Every other call can change each list of each player:
/// rules keep ids across them, never references.
class World {
  public:
    virtual ~World() = default;

    // Others' cities and armies.

    /// Another player's march in the field, if he stands on the same map.
    virtual std::optional<FieldMarch> field_obj(const GameState&, const MarchTarget&) const;
    /// Why that march has vanished; `last` is its phase when it was last seen.
    virtual GoneWhy gone_why(const MarchTarget&, std::optional<MarchPhase> /*last*/) const {
        return GoneWhy::tele;
    }
    /// Whether others hold a shrine against the player, although he has won his fight there.
    virtual bool shrine_holds_out(const GameState&, Id /*shrine*/, const BattleResult&) const {
        return false;
    }
    /// Free places for reinforcements in another player's city.
    virtual int reinforce_room(Id /*uid*/) const { return 0; }

    /// A rally of the player's alliance that has not set out yet.
    struct Rally {
        std::string leader;
        std::int64_t launch_at;
    };
    virtual std::optional<Rally> rally(Id) const { return {}; }

    /// An ally's march that helps to hold a city.
    struct Reinforcer {
        GameState* player;
        Id uid, march;
    };
    /// Those who hold a player's city when it is attacked at the second `t`, each brought up to that second.
    virtual std::vector<Reinforcer> reinforcers(Id /*uid*/, std::int64_t /*t*/) { return {}; }

    /// Whether the player has been told what that report says: a client can learn it from its kingdom first.
    virtual bool has_told(const Report&) const { return false; }

    // A march of the player has arrived, and its phase is `srv`. What is still in it afterwards goes home.
    virtual void arrive_player(GameState&, Id /*march*/, Id /*city*/, std::int64_t /*t*/) {}
    virtual void arrive_flag(GameState&, Id /*march*/, Id /*flag*/, std::int64_t /*t*/) {}
    virtual void arrive_field(GameState&, Id /*march*/, std::int64_t /*t*/) {}
    virtual void arrive_rally(GameState&, Id /*march*/, std::int64_t /*t*/) {}

    // The player calls a march out of a battle in the field, or an army of several players home.
    virtual bool field_retreat(GameState&, Id /*march*/) { return false; }
    virtual bool rally_retreat(GameState&, Id /*march*/) { return false; }

    // What the world has to know.

    /// A march has come home and is no longer in the player's list.
    virtual void march_gone(GameState&, Id /*march*/) {}
    /// The player has fought for a shrine of the war.
    virtual void shrine_fight(GameState&, Id /*shrine*/, const BattleResult&, std::int64_t /*t*/) {}
    /// The wall has fallen: the city has to move.
    virtual void relocate_city(GameState&, std::int64_t /*t*/) {}
    /// The player takes the reward of a level of the season's pass. False when it isn't his.
    virtual bool season_claim(GameState&, int /*level*/) { return false; }
    /// A new report stands in the player's list.
    virtual void report_new(GameState&, const Report&) {}
    /// A fight that others can watch has been reported.
    virtual void seen_fight(GameState&, const Report&) {}
    /// Tells the player something that he is to hear even if he is away.
    virtual void alert(GameState&, const std::string& text);

    /// Secret that the player's summons are drawn from; empty: he can draw nothing.
    virtual std::string summon_salt(GameState&) { return {}; }
};

/// The world of a player who is alone.
inline World NO_OTHERS;
