#pragma once

#include "content/data.h"
#include "content/world.h"
#include "kingdom/kingdom.h"

/// A gate as one player sees it.
struct GateStatus {
    bool ok = true;
    Id id, sub;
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
    bool throne_open = false;
    std::int64_t throne_wait = 0;  ///< until the throne gates open; -1: they never do
    bool pass = false;
    bool own = false;  ///< held by the player's alliance

    static constexpr Fields fields{field("ok", &GateStatus::ok),
                                   field("id", &GateStatus::id),
                                   field("sub", &GateStatus::sub),
                                   field("name", &GateStatus::name),
                                   field("level", &GateStatus::level),
                                   field("aid", &GateStatus::alliance),
                                   field("tag", &GateStatus::tag),
                                   field("since", &GateStatus::since),
                                   field("garrison", &GateStatus::garrison),
                                   field("garrison_n", &GateStatus::garrison_n),
                                   field("cap", &GateStatus::cap),
                                   field("donors_n", &GateStatus::donors_n),
                                   field("mine", &GateStatus::mine),
                                   field("throne_open", &GateStatus::throne_open),
                                   field("throne_wait", &GateStatus::throne_wait),
                                   field("pass", &GateStatus::pass),
                                   field("own", &GateStatus::own)};
};

/// The gates in the rings: who holds them and whom they let through. The guard of a neutral gate stops
/// everybody; an alliance that has taken it passes alone, and at the throne only during the weekly battle.
namespace gates {

/// By the number of the zone.
inline constexpr std::string_view ZONE_NAME[] = {"Трон", "Кольцо I", "Кольцо II", "Кольцо III"};

inline const GateInfo& cfg(GateKind kind) { return data().world.gates[kind]; }

/// The whole neutral guard, and what of it a new holder finds.
inline const Army& guard_army(GateKind kind) { return cfg(kind).garrison.army; }
Army owner_guard(GateKind kind);

GateKind kind_of(const MapObject& gate);

/// New gates with their guards, as objects of the map.
std::vector<MapObject> make(const Terrain& terrain);

/// Whether the battle for the throne runs.
bool throne_open(std::int64_t now, const std::optional<WeekWindow>& window = cfg(GateKind::throne).window);
/// The seconds until it begins, 0 while it runs. Nothing when there never is one.
std::optional<std::int64_t> throne_wait(
    std::int64_t now, const std::optional<WeekWindow>& window = cfg(GateKind::throne).window);
/// When it is: "сб 19:00 — сб 21:00 MSK".
std::string throne_window_text();
std::string fmt_wait(std::int64_t seconds);

bool open_for(const Kingdom& kingdom, const MapObject& gate, Id aid, std::int64_t now);

/// The gates that stop the marches of an alliance, without those to keep and those beside one of the points:
/// a march that stands at a shut gate can still leave it.
std::vector<Id> shut_ids(const Kingdom& kingdom, Id aid, std::int64_t now, std::span<const Vec2> near = {},
                         std::span<const Id> keep = {});

/// The gate nearest to a point among those that are shut, of one kind or of all.
const MapObject* nearest_shut(const Kingdom& kingdom, Id aid, std::int64_t now, Vec2 p,
                              std::optional<GateKind> kind = {});

struct Barrier {
    GateKind sub;
    Zone beyond;       ///< the zone behind it
    std::string text;  ///< tells the player who is in the way
};
/// The first barrier on the way between two zones that has no gate open to the alliance.
std::optional<Barrier> ring_block(const Kingdom& kingdom, Id aid, std::int64_t now, Zone from, Zone to);

/// The side of a gate that a way from a zone reaches.
Zone approach_zone(const MapObject& gate, Zone from);

GateStatus view(const Kingdom& kingdom, const MapObject& gate, Id aid, Id uid, std::int64_t now);

}  // namespace gates
