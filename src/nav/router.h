#pragma once

#include "nav/city_wall.h"
#include "nav/nav_grid.h"

/// What the way of an army depends on, beside the map.
struct Traveller {
    std::optional<Vec2> home;
    Race race = Race::humans;
    Id uid, alliance;
    bool flies = false;

    // Where the player's other armies are.
    std::vector<Vec2> standing;  ///< about, or just leaving a city or coming home
    std::vector<Vec2> at_walls;  ///< the latter alone
};

/// The way of an army over the map.
struct Route {
    std::vector<Vec2> points;  ///< never empty
    bool fallback = false;     ///< a mere stand-in: it ignores shut gates or objects, or ends in forest
    bool forest = false;       ///< its end lies in forest, or can only be reached through it
    bool partial = false;      ///< its end is closed in, and the last leg leads through what does that
    bool found = true;         ///< otherwise it leads over water and rock, or through cities
    std::vector<Vec2> thru;    ///< these cities

    bool is_clean() const { return found && !fallback && !partial; }
};

/// Gives an army the way that it walks: out of its city's wall, through the gates open to its alliance,
/// around what stands there, to a free spot beside its target.
///
/// `free` names the objects that it may enter, its target last. An empty last id, or none at all, says that
/// it goes to a mere point of the map.
class Router {
  public:
    /// Grid and traveller have to stay. `now` is game time.
    Router(NavGrid& grid, const Traveller& who, std::int64_t now) : grid_(grid), who_(who), now_(now) {}

    Route march_route(Vec2 from, Vec2 to, std::span<const Id> free = {});

    /// Lets a route from the middle of a city begin at the city's wall, where nobody else stands.
    Route exit_edge(Route route, std::span<const Id> free = {});

    /// Ends a route to an object where the army stands to fight it. There the fight hides no city, and little
    /// else. When other squads of the player fight there already, `taken` are the directions in which they
    /// stand.
    Route edge_path_to(Route route, const MapObject& target, std::span<const Vec2> taken = {});

    /// The way into the player's city, to a free place at its wall. All gates let him home.
    std::vector<Vec2> home_path(Vec2 from, std::span<const Id> free = {});

    /// Why the rings bar the way to a point, or to an object there; "" when they don't.
    std::string ring_block_to(Vec2 from, Vec2 to, const MapObject* target = nullptr) const;

    /// Whether marches cannot go there, because it is forest. Those home always can.
    bool forest_cell(Vec2 p) const { return grid_.ground().in_forest(p) && !is_at_home(p); }

    /// The cities of players around a place.
    std::vector<Vec2> cities_near(Vec2 p, double reach) const;
    CityPicture city_spr_at(Vec2 city) const {
        return city_wall::city_spr_at(kingdom(), city, who_.home, who_.race);
    }

  private:
    const Kingdom& kingdom() const { return grid_.kingdom(); }
    const Water& water() const { return kingdom().terrain().water(); }
    bool is_at_home(Vec2 p) const;

    /// A way to be found, and the gates on it.
    struct Trip {
        Vec2 from, to;
        std::span<const Id> free;
        std::vector<Id> shut = {};
        bool is_barred = false;  ///< one ring on the way has no open gate at all
    };
    Trip plan(Vec2 from, Vec2 to, std::span<const Id> free) const;
    FoundWay find(const Trip& trip, WayOptions options);
    /// Nothing where a route would be a stand-in.
    std::vector<Vec2> clean_way(Vec2 from, Vec2 to, std::span<const Id> free);
    Route search(Vec2 from, Vec2 to, std::span<const Id> free);

    /// Places at a city's border from which one leaves in a direction, or at which one arrives from there,
    /// the best first.
    std::vector<Vec2> edge_points(const CityPicture& city, Vec2 way, std::span<const Id> free = {}) const;
    bool edge_spot_free(Vec2 p, Vec2 city, std::span<const Id> free, std::span<const MapObject* const> near,
                        std::span<const Vec2> busy) const;
    std::vector<Vec2> edge_busy(const CityPicture& city) const;
    std::vector<Vec2> wall_busy(Vec2 city) const;

    /// Ends a route on another side of its target where a fight would hide too much.
    Route turn_aside(Route route, Vec2 object, const MapObject& target);
    std::vector<Vec2> way_aside(Vec2 from, Vec2 object, Vec2 spot, const MapObject& target);

    NavGrid& grid_;
    const Traveller& who_;
    const std::int64_t now_;
    bool goes_home_ = false;
};
