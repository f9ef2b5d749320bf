#pragma once

#include <cstdint>
#include <limits>

#include "base/geometry.h"
#include "content/bonuses.h"

/// The second of what does not happen.
inline constexpr std::int64_t NEVER = std::numeric_limits<std::int64_t>::max();

/// What a member of an alliance lost when a garrison in which his troops stood was last attacked.
struct DonorLoss {
    Army lost, wounded, dead_no_bed, back_city, light, dead_rule;
    LossKind loss_kind = LossKind::half;

    static constexpr Fields fields{field("lost", &DonorLoss::lost),
                                   field("wounded", &DonorLoss::wounded),
                                   field("dead_no_bed", &DonorLoss::dead_no_bed),
                                   field("back_city", &DonorLoss::back_city),
                                   field("loss_kind", &DonorLoss::loss_kind),
                                   field("light", &DonorLoss::light, omit_empty),
                                   field("dead_rule", &DonorLoss::dead_rule, omit_empty)};
};

/// Something that stands on a kingdom's map. Every kind has the first fields and uses some of the others.
/// Times are game time in seconds; players and alliances are named by their ids.
struct MapObject {
    Id id;
    ObjectKind kind = ObjectKind::camp;
    Id sub;  ///< the camp, behemoth, AI city or resource that it is, or the kind of gate or holy site
    int level = 1;
    double x = 0, y = 0;
    bool alive = true;            ///< false while a beaten or explored one waits to come back
    std::int64_t respawn_at = 0;  ///< when it comes back, or is full again

    // Camps, bands, springs, nodes and behemoths.
    std::optional<double> left;     ///< what a node or a mana spring still holds
    std::optional<double> hp_left;  ///< of a behemoth
    bool guard = false;
    double radius = 0;  ///< a band walks around its cell: how far off,
    int period = 0;     ///< in how many seconds,
    double phase = 0;   ///< and from which angle on

    // Those that the server keeps in number.
    Id home;  ///< the player to whose province it belongs
    Id area;  ///< the part of the map that it fills
    std::int64_t born = 0;
    std::int64_t expire_at = 0;
    bool rally = false;  ///< a camp meant for rallies
    bool event = false;

    // Cities and what alliances hold.
    Race race = Race::none;
    std::string name;
    Id uid;
    Id alliance;
    std::string tag;
    double power = 0;
    std::int64_t shield_until = 0;
    Id avatar, frame;                           ///< the ruler's picture and its frame
    double wall_strength = 0, wall_max = 0;     ///< the wall's strength and its maximum
    std::int64_t wall_at = 0, burns_until = 0;  ///< when that strength was so, and until when the wall burns
    int reinforcements = 0;                     ///< reinforcements in the city

    // Flags and forts of alliances.
    double land_radius = 0;  ///< radius of the land around it
    std::int64_t built_at = 0;
    Id built_by;
    double durability = 0, durability_max = 0;
    std::int64_t hit_at = 0;

    // Gates, holy sites, shrines and forts.
    std::optional<int> zone_inside, zone_outside;  ///< the zones inside and outside a gate
    int zone = 0;                                  ///< that of a holy site
    Bonuses bonus;
    std::string bonus_text;
    Id owner;  ///< the camp of the war that holds a shrine or a fort
    std::string holder_tag;
    Army garrison;
    OrderedMap<Id, Army> donors;  ///< whose troops these are
    std::int64_t since = 0;
    OrderedMap<Id, DonorLoss> donor_losses;

    Vec2 at() const { return {x, y}; }
    void put_at(Vec2 cell) { x = cell.x, y = cell.y; }
    /// Where it is now: bands walk around their cell.
    Vec2 position_at(double now) const;

    /// Beaten, explored or emptied: it is back at `respawn_at`.
    bool is_waiting() const { return !alive || left.value_or(1) < 1; }
    /// The second at which time alone changes it: it comes back, is built, or has stood long enough.
    std::int64_t due_at() const;

    /// From this second on it stands in the way of marches.
    std::int64_t blocks_from() const;
    bool is_obstacle(std::int64_t now) const { return now >= blocks_from(); }

    static constexpr Fields fields{field("id", &MapObject::id, required),
                                   field("kind", &MapObject::kind, required),
                                   field("sub", &MapObject::sub, omit_empty),
                                   field("level", &MapObject::level),
                                   field("x", &MapObject::x, required),
                                   field("y", &MapObject::y, required),
                                   field("alive", &MapObject::alive),
                                   field("respawn_at", &MapObject::respawn_at),
                                   field("left", &MapObject::left),
                                   field("hp_left", &MapObject::hp_left),
                                   field("guard", &MapObject::guard, omit_empty),
                                   field("radius", &MapObject::radius, omit_empty),
                                   field("period", &MapObject::period, omit_empty),
                                   field("phase", &MapObject::phase, omit_empty),
                                   field("home", &MapObject::home, omit_empty),
                                   field("area", &MapObject::area, omit_empty),
                                   field("born", &MapObject::born, omit_empty),
                                   field("expire_at", &MapObject::expire_at, omit_empty),
                                   field("rally", &MapObject::rally, omit_empty),
                                   field("event", &MapObject::event, omit_empty),
                                   field("race", &MapObject::race, omit_empty),
                                   field("name", &MapObject::name, omit_empty),
                                   field("uid", &MapObject::uid, omit_empty),
                                   field("aid", &MapObject::alliance, omit_empty),
                                   field("tag", &MapObject::tag, omit_empty),
                                   field("power", &MapObject::power, omit_empty),
                                   field("shield_until", &MapObject::shield_until, omit_empty),
                                   field("av", &MapObject::avatar, omit_empty),
                                   field("fr", &MapObject::frame, omit_empty),
                                   field("wd", &MapObject::wall_strength, omit_empty),
                                   field("wt", &MapObject::wall_at, omit_empty),
                                   field("wb", &MapObject::burns_until, omit_empty),
                                   field("wm", &MapObject::wall_max, omit_empty),
                                   field("reinf", &MapObject::reinforcements, omit_empty),
                                   field("r", &MapObject::land_radius, omit_empty),
                                   field("built_at", &MapObject::built_at, omit_empty),
                                   field("by", &MapObject::built_by, omit_empty),
                                   field("dur", &MapObject::durability, omit_empty),
                                   field("dur_max", &MapObject::durability_max, omit_empty),
                                   field("hit_at", &MapObject::hit_at, omit_empty),
                                   field("zin", &MapObject::zone_inside),
                                   field("zout", &MapObject::zone_outside),
                                   field("zone", &MapObject::zone, omit_empty),
                                   field("bonus", &MapObject::bonus, omit_empty),
                                   field("btext", &MapObject::bonus_text, omit_empty),
                                   field("owner", &MapObject::owner, omit_empty),
                                   field("atag", &MapObject::holder_tag, omit_empty),
                                   field("garrison", &MapObject::garrison, omit_empty),
                                   field("donors", &MapObject::donors, omit_empty),
                                   field("since", &MapObject::since, omit_empty),
                                   field("gloss", &MapObject::donor_losses, omit_empty)};
};
