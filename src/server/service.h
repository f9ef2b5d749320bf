#pragma once

#include "base/json_reader.h"
#include "game/march/others.h"

class Answers;
struct AllianceView;
struct GameState;
struct LiveView;
struct Report;

/// What happens between players, one subject each: rallies, battles in the field, the week's event, the war.
/// The kingdom calls all of them at the same moments, in the order in which they were added. What one doesn't
/// care about it leaves out.
class Service {
  public:
    virtual ~Service() = default;

    // Its part of the stored world, under a key of its own; "" when it keeps nothing.
    virtual std::string_view key() const { return {}; }
    virtual json::Raw stored() const { return {}; }
    /// Answers the fault when it can't be read. Called before `begin`, and only when something was stored.
    virtual std::optional<json::Fault> take(std::string_view /*stored*/) {
        return json::Fault{std::string(key()), "этого никто не читает"};  // the next save would lose it
    }

    /// The kingdom has been loaded, or is new, and all its players stand in it.
    virtual void begin() {}
    /// The second `t` has been played for all players.
    virtual void second(std::int64_t /*t*/) {}

    /// Something of the player has changed since this was called last. It comes after all that happens in a
    /// second, in the order in which the players came.
    virtual void changed(GameState& /*player*/, std::int64_t /*t*/) {}

    /// A player's client has entered and has his world and state.
    virtual void entered(GameState& /*player*/) {}
    /// A new report stands in the player's list.
    virtual void reported(GameState& /*player*/, const Report&) {}

    /// The player's scouts have just seen the city of another.
    virtual void scouted(GameState& /*player*/, GameState& /*owner*/, std::int64_t /*t*/) {}

    /// Says which requests of players it answers.
    virtual void offer(Answers& /*answers*/) {}
    /// Adds what it knows to what a player is told of his alliance.
    virtual void show(const GameState& /*player*/, AllianceView& /*view*/) const {}
    /// Adds what it knows to what a player is told of the season.
    virtual void show_season(const GameState& /*player*/, LiveView& /*view*/) const {}

    /// The kingdom moves to another map, and all armies are home already. What players have under way here
    /// ends, and whoever is abroad comes home; `why` is told to them.
    virtual void break_off(const std::string& /*why*/) {}

    /// Armies on the maps that belong to no player.
    virtual std::vector<OtherMarch> armies() const { return {}; }
    /// Whether an object has to stay as it is, since something here aims at it.
    virtual bool needs(Id /*object*/) const { return false; }
    /// Among the steps of a second, the one to which its time counts.
    virtual std::string_view step() const { return "services"; }
    /// What the status port tells of it, under `status_key`.
    virtual std::string_view status_key() const { return {}; }
    virtual json::Raw status() const { return {}; }
};
