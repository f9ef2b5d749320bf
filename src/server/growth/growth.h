#pragma once

#include "server/realm.h"

/// How a stored kingdom moves to another map: to a larger one, or from the old map to the rings.
struct Growth {
    int from = 0, to = 0;  ///< the sides of both maps
    bool from_old_map = false;
    std::string tag;  ///< marks what is written on the way: "s600_20270115_080000"

    /// Where a cell of the former map lies on the new one.
    Vec2 moved(Vec2 cell) const {
        const Vec2 middle{0.5, 0.5};
        return (middle * to + (cell - middle * from) * (1.0 * to / from)).rounded();
    }
};

/// What has come of it, for those who run the server.
struct GrowthCounts {
    int owners = 0;                         ///< gates and holy sites that stay with their alliances
    int kept = 0, moved = 0;                ///< cities in their places, and elsewhere
    int marches = 0, rallies = 0;           ///< called home
    int garrisons = 0, from_war = 0;        ///< shares of garrisons, and cities, that have come home
    int flags_moved = 0, flags_refund = 0;  ///< on new ground, and paid back
    int forts_moved = 0, forts_refund = 0;
    std::size_t objects_before = 0, objects = 0;
    std::string backup;  ///< the key of the former kingdom's copy

    static constexpr Fields fields{field("owners", &GrowthCounts::owners),
                                   field("kept", &GrowthCounts::kept),
                                   field("moved", &GrowthCounts::moved),
                                   field("marches", &GrowthCounts::marches),
                                   field("rallies", &GrowthCounts::rallies),
                                   field("garrison", &GrowthCounts::garrisons),
                                   field("war_out", &GrowthCounts::from_war),
                                   field("flags_moved", &GrowthCounts::flags_moved),
                                   field("flags_refund", &GrowthCounts::flags_refund),
                                   field("forts_moved", &GrowthCounts::forts_moved),
                                   field("forts_refund", &GrowthCounts::forts_refund),
                                   field("objs_old", &GrowthCounts::objects_before),
                                   field("objs_new", &GrowthCounts::objects),
                                   field("backup", &GrowthCounts::backup)};
};

/// Gives a kingdom that has just been loaded its new land. Its map is the new one already, but still has the
/// objects of the former; its services have not begun. All armies come home with what they carry, and each
/// city gets a place, a new province and a shield, which counts from `now`. Throws `Keeper::Refused` when
/// there is no room.
GrowthCounts grow(Realm& realm, const Growth& growth, std::int64_t now);
