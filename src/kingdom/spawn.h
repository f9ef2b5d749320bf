#pragma once

#include <functional>

#include "content/object_traits.h"
#include "kingdom/areas.h"
#include "kingdom/kingdom.h"

// Large kingdoms keep their camps, nodes, mana springs and ruins in number. What players beat or empty goes,
// and another comes up elsewhere: in the same area of the map, or, when it belonged to a player's province,
// near his city.

/// An object of an area that has gone, and from which second on another may come.
struct SpawnDue {
    Id area;
    SpawnKey k = SpawnKey::camp;
    int x = 0, y = 0;
    std::int64_t due = 0;

    static constexpr Fields fields{field("area", &SpawnDue::area, required),
                                   field("k", &SpawnDue::k, required), field("x", &SpawnDue::x, required),
                                   field("y", &SpawnDue::y, required), field("due", &SpawnDue::due)};
};

/// The same for a province, where the same kind of object returns.
struct HomeDue {
    Id home;  ///< the player
    ObjectKind k = ObjectKind::camp;
    Id sub;
    int level = 1;
    int x = 0, y = 0;
    std::int64_t due = 0;

    static constexpr Fields fields{field("home", &HomeDue::home, required),
                                   field("k", &HomeDue::k, required),
                                   field("sub", &HomeDue::sub),
                                   field("level", &HomeDue::level),
                                   field("x", &HomeDue::x, required),
                                   field("y", &HomeDue::y, required),
                                   field("due", &HomeDue::due)};
};

/// Where an object stood that has been replaced. For a while none of its kind comes there.
struct SpawnTrail {
    ObjectKind k = ObjectKind::camp;
    int x = 0, y = 0;
    std::int64_t until = 0;

    static constexpr Fields fields{field("k", &SpawnTrail::k, required), field("x", &SpawnTrail::x, required),
                                   field("y", &SpawnTrail::y, required),
                                   field("until", &SpawnTrail::until, required)};
};

/// What is stored beside a kingdom's objects, so that its life goes on where it stopped.
struct SpawnRecord {
    std::int64_t created = 0;  ///< when the kingdom began
    std::int64_t next_id = 1;  ///< the number of the next object, "k12"
    std::int64_t spawn_n = 0;  ///< how often `fill` has run
    std::vector<SpawnDue> spawn_q;
    std::vector<SpawnTrail> spawn_trail;
    std::vector<HomeDue> home_q;  ///< the earliest first

    static constexpr Fields fields{
        field("created", &SpawnRecord::created),         field("next_id", &SpawnRecord::next_id),
        field("spawn_n", &SpawnRecord::spawn_n),         field("spawn_q", &SpawnRecord::spawn_q),
        field("spawn_trail", &SpawnRecord::spawn_trail), field("home_q", &SpawnRecord::home_q)};

    Id new_id() { return Id("k" + std::to_string(next_id++)); }
    void wait(const HomeDue& entry);
};

/// What the map has to be told of the players.
struct PlayerFacts {
    /// Whether a march that is not on its way home aims at an object, or a rally does.
    std::function<bool(Id object)> aim_at = [](Id) { return false; };
    /// Whether a player's city stands on the map of the war.
    std::function<bool(Id uid)> are_away = [](Id) { return false; };
};

namespace spawn {

/// Whether a map keeps its objects in number.
bool on(const Terrain& terrain);

inline bool is_live(ObjectKind kind) { return traits_of(kind).is_live; }

/// How far live objects keep from cities that are not their own.
double foreign_gap();

/// Under which key a live object counts.
SpawnKey key_of(const MapObject& object);

/// The player's city on this map, or null.
const MapObject* city_of(const Kingdom& kingdom, Id uid);

/// Lets something like the object come back from that second on.
void queue(SpawnRecord& record, const MapObject& object, std::int64_t due);

/// Puts a new city's province onto the map. It belongs to the player from now on.
void add_province(Kingdom& kingdom, SpawnRecord& record, std::vector<MapObject> province, Id uid,
                  std::int64_t now);

/// Takes a whole province off the map, but for what marches aim at; it comes back around the city.
std::vector<Id> home_out(Kingdom& kingdom, SpawnRecord& record, Id uid, std::int64_t now,
                         const PlayerFacts& players = {});

/// Takes off the map what stands in forest or out of reach.
std::vector<Id> forest_out(Kingdom& kingdom, SpawnRecord& record, std::int64_t now,
                           const PlayerFacts& players = {});

struct Refill {
    std::vector<Id> added;
    int fail = 0;  ///< how many found no room; they try again in a minute
};
/// Brings back what is due in the provinces. With a budget, in milliseconds, the rest waits for the next
/// call.
Refill fill_home(Kingdom& kingdom, SpawnRecord& record, std::int64_t now, const PlayerFacts& players = {},
                 std::optional<double> budget = {});
/// Why an entry of the queue finds no room: how many cells around its city are no good, by what speaks
/// against them.
OrderedMap<std::string, int> home_faults(const Kingdom& kingdom, const SpawnRecord& record,
                                         const HomeDue& entry);

}  // namespace spawn
