#pragma once

#include <map>
#include <vector>

#include "game/march/others.h"
#include "game/state.h"
#include "mapview/host.h"
#include "mapview/soldiers.h"

struct MapLand;

/// Where armies are seen on the map. Places are in cells.
class MapArmies {
  public:
    MapArmies(const GameState& game, const MapHost& host) : game_(game), host_(host) {}

    /// The player sees others' armies where they were then, so that news of them come in time.
    static constexpr double OTHERS_LAG = 2;

    Vec2 place(const March& march) const;
    Vec2 place(const OtherMarch& march) const;

    /// From where it is to where it goes; nothing while it stands.
    std::vector<Vec2> way_left(const March& march) const;
    std::vector<Vec2> way_left(const OtherMarch& march) const;

    // Fights between armies are drawn beside the place where these are: see `FieldPlaces`.

    /// It stands there now, in a fight in the open. The player's own armies have an empty `uid`.
    void fight(Id uid, Id march, Vec2 at, FieldSoldiers soldiers);
    /// The soldiers as whom it goes on afterwards, or null.
    FieldSoldiers* soldiers(Id uid, Id march);
    /// Afterwards it walks over to where it really is, or to free ground beside it when it stays there: the
    /// way that is left.
    Vec2 walks_over(Id uid, Id march) const;
    void pass(double seconds, const MapLand& land);

  private:
    struct Real {
        Vec2 at;
        MarchPhase phase{};
    };
    /// Once its fight is no longer seen.
    struct After {
        Real real;
        Vec2 offset;  ///< from there to where it is seen,
        Vec2 aim;     ///< and to where it walks over
    };
    struct Fighter {
        Vec2 at;
        FieldSoldiers soldiers;
        bool fights = true;      ///< since the last frame
        bool is_in_open = true;  ///< that fight goes on, seen or not
        std::optional<After> after;
    };
    using Key = std::pair<std::uint32_t, std::uint32_t>;
    static Key key_of(Id uid, Id march) { return {uid.number(), march.number()}; }
    Vec2 shown(Key key, Vec2 real) const;
    std::optional<Real> real(Key key) const;
    void follow(Fighter& fighter, const Real& now, const MapLand& land) const;
    Vec2 stand_for(const Fighter& fighter, const MapLand& land) const;

    const GameState& game_;
    const MapHost& host_;
    std::map<Key, Fighter> fighters_;
};
