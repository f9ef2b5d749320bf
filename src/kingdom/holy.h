#pragma once

#include "content/data.h"
#include "content/world.h"
#include "kingdom/kingdom.h"

/// A holy site as one player sees it.
struct HolyStatus {
    bool ok = true;
    Id id;
    ObjectKind kind = ObjectKind::holy;
    Id sub;
    std::string name;
    int level = 0;
    Id alliance;
    std::string tag;
    std::int64_t since = 0;
    Army garrison;
    std::int64_t garrison_n = 0;  ///< all troops in it
    std::int64_t cap = 0;         ///< the most it holds; 0: no limit
    int donors_n = 0;
    std::int64_t mine = 0;  ///< the player's own troops in it
    Bonuses bonus;
    std::string btext;  ///< the bonus in words
    bool own = false;   ///< held by the player's alliance

    static constexpr Fields fields{field("ok", &HolyStatus::ok),
                                   field("id", &HolyStatus::id),
                                   field("kind", &HolyStatus::kind),
                                   field("sub", &HolyStatus::sub),
                                   field("name", &HolyStatus::name),
                                   field("level", &HolyStatus::level),
                                   field("aid", &HolyStatus::alliance),
                                   field("tag", &HolyStatus::tag),
                                   field("since", &HolyStatus::since),
                                   field("garrison", &HolyStatus::garrison),
                                   field("garrison_n", &HolyStatus::garrison_n),
                                   field("cap", &HolyStatus::cap),
                                   field("donors_n", &HolyStatus::donors_n),
                                   field("mine", &HolyStatus::mine),
                                   field("bonus", &HolyStatus::bonus),
                                   field("btext", &HolyStatus::btext),
                                   field("own", &HolyStatus::own)};
};

/// The sanctuary and the altar of each race's land. An alliance that holds one gives its bonus to all its
/// members.
namespace holy {

inline const HolyInfo& cfg(HolyKind kind) { return data().world.holy[kind]; }
inline const Army& guard_army(HolyKind kind) { return cfg(kind).garrison.army; }
/// What of the guard a new holder finds.
Army owner_guard(HolyKind kind);

HolyKind kind_of(const MapObject& site);

/// New sites with their guards, clear of what already stands there.
std::vector<MapObject> make(const Terrain& terrain, std::int64_t seed, const MapObjects& objects,
                            const FieldMask* forest);

/// "скорость строительства +5 %, атака всех войск +7.5 %"
std::string btext(const Bonuses& bonus);

/// What the members of an alliance gain: of equal bonuses the best one counts.
Bonuses buffs_for(const Kingdom& kingdom, Id aid);

HolyStatus view(const MapObject& site, Id aid, Id uid);

}  // namespace holy
